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

// The hours of the bosses that players of all servers hunt together. In the first days of a server they come each day,
// afterwards only on the week days of the station that leads to them.
struct BossTime {
    static const Value& row() { return table("activity")[31]; }
    static int32_t today() { return DateUtil::kfDayNum() + 1; }  // the day of the server, from 1 on
    static std::string begin() { return DateUtil::getShijianTime(row()["open_time"][0].i()); }
    static bool hasBegun() { return DateUtil::getfenZhong() >= DateUtil::getTimeMint(row()["open_time"][0].i()); }
    // The bosses can still be fought in the minute in which their hours end.
    static bool isOver() { return DateUtil::getfenZhong() > DateUtil::getTimeMint(row()["open_time"][1].i()); }
    static bool kuafuBossOverBoo() { return hasBegun() && !isOver(); }  // the bosses can be fought now
    static bool isDay(const Value& station) {
        return today() <= row()["kaifu_day"][0].i() || DateUtil::isToDayOpen(station["day"]);
    }
    // The week day on which the bosses come next. If today's hours have begun, the search begins with tomorrow.
    static std::string nextDay(const Value& station) {
        int32_t firstDay = hasBegun() ? 1 : 0;
        bool isDaily = today() + firstDay <= row()["kaifu_day"][0].i();
        int32_t days = isDaily ? firstDay : daysUntil(station["day"], firstDay);
        return DateUtil::weekDayName(DateUtil::getwhatDay() + days);
    }
};

// The station that leads to a boss.
const Value& stationOf(const Value& boss) { return table("post")[boss["path"][0][0].i()]; }

struct KuaFuBossListZuo : yongzhezhilu_liebiao_zuoUI {
    UILoader& head = addOver<UILoader>(headImage);

    KuaFuBossListZuo() {
        head.setSize(headImage.width(), headImage.height());
        addChild(killedImage);
    }
    void dataSource(const Bosses::Entry& boss) {
        constexpr int32_t firstDay = 6;
        nameLabel.text(boss.row->s("name"));
        head.load(UrlManager::getBossHead(AnCategory::getjid(table("robot")[boss.id], std::to_string(boss.id))));
        showIf(boss.isKilled && BossTime::today() > firstDay, killedImage);
        timeLabel.text(timeOf(boss));
    }
    // Says when the boss comes. These bosses come for the first time on the sixth day of the server.
    static std::string timeOf(const Bosses::Entry& boss) {
        constexpr int32_t firstDay = 6, notAnnouncedText = 215429, runningText = 215421, opensText = 10018;
        constexpr int32_t opensAtTexts = 215420;  // the second one is for the first time
        const Value& station = stationOf(*boss.row);
        if (BossTime::today() < firstDay) return language(notAnnouncedText);
        if (BossTime::today() == firstDay) return fillIn(languageList(opensAtTexts, 1), {BossTime::begin()});
        bool isOverToday = boss.isKilled || BossTime::isOver() || !BossTime::isDay(station);
        if (isOverToday) return BossTime::nextDay(station) + BossTime::begin() + language(opensText);
        if (BossTime::kuafuBossOverBoo()) return language(runningText);
        return fillIn(languageList(opensAtTexts, 0), {BossTime::begin()});
    }
};

// The page with the bosses that players of all servers hunt together.
class BossLieBiaoView : public yongzhezhilu_liebiaoUI {
public:
    BossLieBiaoView() {
        award_.targetObj(rewardSlot.x(), 296);
        bossesList.selectHandler(then([this](int) { showBoss(); }));
        click(goButton, &BossLieBiaoView::go);
        redrawOn(Events::refreshBossTiaoZhanBossData, &BossLieBiaoView::refreshBossInfo);
        // When the hours of these bosses begin or end, the server is asked which of them are there.
        follow(*this, BossTime::kuafuBossOverBoo).tell([](bool) {
            SendEvent(Events::boss_refresh_info, int32_t{BossLives::Foreign});
        });
    }
    void startOver() override { bossesList.selectedIndex(-1); }
    void dataSource(const Value&) override { refreshBossInfo(); }
    void removedFromStage() override { clearTimer(&BossLieBiaoView::showButton); }

private:
    const Bosses::Entry* selectedBoss() const { return bossesList.selectedItem<Bosses::Entry>(); }
    static int32_t sceneOf(const Bosses::Entry& boss) { return (*boss.row)["scene"][0].i(); }

    // Bosses that are alive stand first. Unless the player has selected a boss himself, the first one is selected.
    void refreshBossInfo() {
        bossesList.array<KuaFuBossListZuo>(session<Bosses>().foreign());
        if (bossesList.isTapped()) bossesList.keep();
        else Taps::moveOn(bossesList, 0);
    }
    // Shows the selected boss with its drops, and what the player needs to get to it. Without a selection all of that
    // is hidden.
    void showBoss() {
        const Bosses::Entry* boss = selectedBoss();
        showIf(boss != nullptr, nameLabel, descriptionLabel, conditionLabel, goButton, award_, podium);
        clearTimer(&BossLieBiaoView::showButton);
        if (!boss) return;
        const Value& row = *boss->row;
        nameLabel.text(table("robot")[boss->id].s("name"));
        podium.show(std::to_string(boss->id));
        setAwaditem(award_, row["show_item"], {});
        descriptionLabel.text(row.s("desc"));
        showCondition(row["path"][0], table("scene")[sceneOf(*boss)].i("lvl"));
        showButton();
        doLoop(1000, &BossLieBiaoView::showButton);
    }
    // Shows what the player needs to get to the boss, in red if he doesn't have it. `door` is a station and the number
    // of the scene in its list. If it is empty, the player only needs the level.
    void showCondition(const Value& door, int32_t level) {
        std::string price = door.size() ? WorldDataMange::tiaoStr(door[0].i(), door[1].i()) : "";
        conditionLabel.text(price.empty() ? zhuanHuan(level) : price);
        bool isMet =
            door.size() ? FlyToMapControl::chuansongBoo(door[0].i(), door[1].i(), Silently) : reachLvl(level, Silently);
        conditionLabel.color(isMet ? normalColor_ : Color::RED);
    }
    // The button has the name of the scene. Until the scene is opened on this server, it shows the time that is left.
    void showButton() {
        const Bosses::Entry* boss = selectedBoss();
        if (!boss) return;
        int64_t secondsToOpening = Bosses::openTime(sceneOf(*boss));
        std::string sceneName = table("scene")[sceneOf(*boss)].s("name");
        goButton.label(secondsToOpening ? "解封:" + DateUtil::getPeriodTimes_b(secondsToOpening) : sceneName);
        goButton.disabled(secondsToOpening > 0);
    }

    void go() {
        constexpr int32_t notThereText = 215392;
        const Bosses::Entry* boss = selectedBoss();
        if (!boss || !reachLvl(table("scene")[sceneOf(*boss)].i("lvl"), Silently)) return AlertCode(Texts::mayNotGo);
        bool isOpen = BossTime::kuafuBossOverBoo() && BossTime::isDay(stationOf(*boss->row));
        if (boss->isKilled || !isOpen) return alertLanguage(notThereText);
        travel(*boss);
    }
    // Takes the player to the boss. Scenes whose number begins with 3 are battles, which he joins.
    static void travel(const Bosses::Entry& boss) {
        const Value& door = (*boss.row)["path"][0];
        int32_t scene = sceneOf(boss);
        if (Bosses::walk(scene, boss.id)) return UIopenManager::closeDialog("sangshi");
        bool isBattle = std::to_string(scene).starts_with('3');
        if (isBattle) return SendEvent(Events::zhenying_join, scene);
        if (door.size()) return Bosses::ride(door[0].i(), door[1].i(), scene, boss.id);
        const Value& cell = table("scene_elite")[scene]["path"][0];
        session<FlyControl>().Fly({.sceneId = scene, .thingId = boss.id, .cell = Cell{cell[0].i(), cell[1].i()}},
                                  FlyControl::Anywhere);
    }

    const uint32_t normalColor_ = conditionLabel.color();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 8, 1, SlotLook{.offx = 3});
};

const Registered<BossLieBiaoView> bossLieBiaoView;

// For scripts, which name a scene or a station instead of a boss.
const OfferRow<KuaFuBossListZuo> foreignRow(&Bosses::entryIn);
const OfferAs hours[] = {
    {"BossTiaoZhanMangeS.kuafuBossOverBoo", [] { return BossTime::kuafuBossOverBoo(); }},
    {"BossTiaoZhanMangeS.kuafuJionTime",
     [](int32_t station) { return BossTime::kuafuBossOverBoo() && BossTime::isDay(table("post")[station]); }},
    {"BossTiaoZhanMangeS.kuafuDieTimeNum",
     [](std::string, bool isWhole) {
         constexpr int32_t opensAtTexts = 215420;
         return isWhole ? fillIn(languageList(opensAtTexts, BossTime::isOver()), {BossTime::begin()})
                        : BossTime::begin();
     }},
};

}  // namespace
