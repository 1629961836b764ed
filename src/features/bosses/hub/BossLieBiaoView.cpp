#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/hub/WorldDataMange.h"
#include "gamedata/AnCategory.h"
#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/Taps.h"
#include "velm/UILoader.h"
#include "world/notices/events.h"
#include "world/replication/FlyControl.h"
#include "yongzhezhilu_liebiao_zuoUI.h"
#include "yongzhezhilu_liebiaoUI.h"

namespace {

using Bosses = BossTiaoZhanMangeS;

// When bosses for players of all servers can be fought: each day for some hours, and after the first days of a server
// only on the week days of the station that leads to them.
struct BossTime {
    static const Value& row() { return table("activity")[31]; }
    static int32_t today() { return DateUtil::kfDayNum() + 1; }
    static std::string begin() { return DateUtil::getShijianTime(row()["open_time"][0].i()); }
    static bool hasBegun() { return DateUtil::getfenZhong() >= DateUtil::getTimeMint(row()["open_time"][0].i()); }
    // The last minute belongs to it.
    static bool isOver() { return DateUtil::getfenZhong() > DateUtil::getTimeMint(row()["open_time"][1].i()); }
    static bool kuafuBossOverBoo() { return hasBegun() && !isOver(); }
    static bool isDay(const Value& station) {
        return today() <= row()["kaifu_day"][0].i() || DateUtil::isToDayOpen(station["day"]);
    }
    // On which week day they come next. Today is over for them as soon as it has begun.
    static std::string nextDay(const Value& station) {
        int32_t first = hasBegun();
        bool isDaily = today() + first <= row()["kaifu_day"][0].i();
        return DateUtil::weekDayName(DateUtil::getwhatDay() + (isDaily ? first : daysUntil(station["day"], first)));
    }
};

const Value& stationOf(const Value& boss) { return table("post")[boss["path"][0][0].i()]; }

struct KuaFuBossListZuo : yongzhezhilu_liebiao_zuoUI {
    UILoader& head = addOver<UILoader>(img_boss);

    KuaFuBossListZuo() {
        head.setSize(img_boss.width(), img_boss.height());
        addChild(yijisha);
    }
    void dataSource(const Bosses::Entry& boss) {
        constexpr int32_t firstDay = 6;
        lab_name.text(boss.row->s("name"));
        head.load(UrlManager::getBossHead(AnCategory::getjid(table("robot")[boss.id], std::to_string(boss.id))));
        showIf(boss.isKilled && BossTime::today() > firstDay, yijisha);
        lab_time.text(timeOf(boss));
    }
    static std::string timeOf(const Bosses::Entry& boss) {
        constexpr int32_t firstDay = 6, later = 215429, next = 215420, now = 215421, opens = 10018;
        const Value& station = stationOf(*boss.row);
        if (BossTime::today() < firstDay) return language(later);
        if (BossTime::today() == firstDay) return fillIn(languageList(next, 1), {BossTime::begin()});
        if (boss.isKilled || BossTime::isOver() || !BossTime::isDay(station))
            return BossTime::nextDay(station) + BossTime::begin() + language(opens);
        return BossTime::kuafuBossOverBoo() ? language(now) : fillIn(languageList(next, 0), {BossTime::begin()});
    }
};

// Bosses that players of all servers hunt together.
class BossLieBiaoView : public yongzhezhilu_liebiaoUI {
public:
    BossLieBiaoView() {
        award_.targetObj(item0.x(), 296);
        list_boss.selectHandler(then([this](int) { showBoss(); }));
        click(lab_dm, &BossLieBiaoView::go);
        redrawOn(Events::refreshBossTiaoZhanBossData, &BossLieBiaoView::refreshBossInfo);
        follow(*this, BossTime::kuafuBossOverBoo).tell([](bool) {  // they come and go by the hour
            SendEvent(Events::boss_refresh_info, int32_t{BossLives::Foreign});
        });
    }
    void startOver() override { list_boss.selectedIndex(-1); }
    void dataSource(const Value&) override { refreshBossInfo(); }
    void removedFromStage() override { clearTimer(&BossLieBiaoView::showButton); }

private:
    const Bosses::Entry* chosen() const { return list_boss.selectedItem<Bosses::Entry>(); }
    static int32_t mapOf(const Bosses::Entry& boss) { return (*boss.row)["scene"][0].i(); }

    void refreshBossInfo() {
        list_boss.array<KuaFuBossListZuo>(session<Bosses>().foreign());
        list_boss.isTapped() ? list_boss.keep() : Taps::moveOn(list_boss, 0);  // those that live stand first
    }
    void showBoss() {
        const Bosses::Entry* boss = chosen();
        showIf(boss != nullptr, boss_img, lab_boss, lab_dj, lab_dm, award_, podium);
        clearTimer(&BossLieBiaoView::showButton);
        if (!boss) return;
        const Value& row = *boss->row;
        boss_img.text(table("robot")[boss->id].s("name"));
        podium.show(std::to_string(boss->id));
        setAwaditem(award_, row["show_item"], {});
        lab_boss.text(row.s("desc"));
        showCondition(row["path"][0], table("scene")[mapOf(*boss)].i("lvl"));
        showButton();
        doLoop(1000, &BossLieBiaoView::showButton);
    }
    void showCondition(const Value& door, int32_t lvl) {
        std::string price = door.size() ? WorldDataMange::tiaoStr(door[0].i(), door[1].i()) : "";
        lab_dj.text(price.empty() ? zhuanHuan(lvl) : price);
        bool isMet =
            door.size() ? FlyToMapControl::chuansongBoo(door[0].i(), door[1].i(), Silently) : reachLvl(lvl, Silently);
        lab_dj.color(isMet ? normal_ : Color::RED);
    }
    // The name of the place, or how long it is still sealed.
    void showButton() {
        const Bosses::Entry* boss = chosen();
        if (!boss) return;
        int64_t sealed = Bosses::openTime(mapOf(*boss));
        lab_dm.label(sealed ? "解封:" + DateUtil::getPeriodTimes_b(sealed) : table("scene")[mapOf(*boss)].s("name"));
        lab_dm.disabled(sealed > 0);
    }

    void go() {
        constexpr int32_t notNow = 215392;
        const Bosses::Entry* boss = chosen();
        if (!boss || !reachLvl(table("scene")[mapOf(*boss)].i("lvl"), Silently)) return AlertCode(Texts::mayNotGo);
        bool isOpen = BossTime::kuafuBossOverBoo() && BossTime::isDay(stationOf(*boss->row));
        if (boss->isKilled || !isOpen) return alertLanguage(notNow);
        travel(*boss);
    }
    static void travel(const Bosses::Entry& boss) {
        const Value& door = (*boss.row)["path"][0];
        int32_t scene = mapOf(boss);
        if (Bosses::walk(scene, boss.id)) return UIopenManager::closeDialog("sangshi");
        if (std::to_string(scene).starts_with('3')) return SendEvent(Events::zhenying_join, scene);  // a battle
        if (door.size()) return Bosses::ride(door[0].i(), door[1].i(), scene, boss.id);
        const Value& cell = table("scene_elite")[scene]["path"][0];
        session<FlyControl>().Fly({.sceneId = scene, .thingId = boss.id, .cell = Cell{cell[0].i(), cell[1].i()}},
                                  FlyControl::Anywhere);
    }

    const uint32_t normal_ = lab_dj.color();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item0, 8, 1, SlotLook{.offx = 3});
};

const Registered<BossLieBiaoView> bossLieBiaoView;

// For scripts, which name a scene or a station.
const OfferRow<KuaFuBossListZuo> foreignRow(&Bosses::entryIn);
const OfferAs hours[] = {
    {"BossTiaoZhanMangeS.kuafuBossOverBoo", [] { return BossTime::kuafuBossOverBoo(); }},
    {"BossTiaoZhanMangeS.kuafuJionTime",
     [](int32_t station) { return BossTime::kuafuBossOverBoo() && BossTime::isDay(table("post")[station]); }},
    {"BossTiaoZhanMangeS.kuafuDieTimeNum",
     [](std::string, bool isWhole) {
         constexpr int32_t next = 215420;
         return isWhole ? fillIn(languageList(next, BossTime::isOver()), {BossTime::begin()}) : BossTime::begin();
     }},
};

}  // namespace
