#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/opsactivities/bosses/events.h"
#include "features/opsactivities/bosses/messages.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "huodong_listUI.h"
#include "quanmindaguai_1UI.h"
#include "quanmindaguaiUI.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "session/events.h"
#include "session/messages.h"
#include "velm/OfferRow.h"
#include "zhongjibossUI.h"

namespace {

constexpr const char* key = "quanmingdaguai";
enum { respawnedText = 17008, tooFew = 180318, askToGo };

int32_t itemOf(const Value& station) { return station["type1"][0].i(); }
int32_t countOf(const Value& station) { return station["type1_num"][0].i(); }

// The last of all bosses: what it asks of whoever wants to meet it, what it leaves, and whether it is there. The
// activity's text says so: "level|station|monster".
class ZhongJiBossView : public zhongjibossUI {
public:
    ZhongJiBossView() {
        BossActionControl(podium.figure);
        awards_.targetObj(item0.x(), 560);
        click(lab_dm, &ZhongJiBossView::go);
        ConnectionManager::getConnection().addEventListener(wire::answerTo(listElites),
                                                            MessageListener::to(*this, &ZhongJiBossView::showLife));
        addEvent(Events::eqdata_update, [this] {
            if (station_) showNeeds();
        });
    }
    void dataSource(const Value& given) override {  // in a window of a script
        for (const ActivityVO& boss : session<ActivityControlS>().bossData)
            if (boss.id == given.i("id")) return show(boss);
    }
    void show(const ActivityVO& activity) {
        std::vector<std::string_view> fields = split(activity.info, '|');
        fields.resize(3);
        int32_t before = boss_;
        int32_t* numbers[] = {&level_, &station_, &boss_};
        for (size_t i = 0; i < fields.size(); ++i) *numbers[i] = Value(std::string(fields[i])).i();
        const Value &boss = table("robot")[boss_], &award = table("backstage_award_info")[activity.type][0];
        boss_img.text(boss.s("name") + "  " + zhuanHuan(boss.i("lvl")));
        podium.show(std::to_string(boss_));
        if (boss_ != before) lab_dj1.text("");  // until the server has told whether this one is there
        setAwaditem(awards_, award["award_items"], award["award_num"], false);
        showNeeds();
        SendEvent(Events::sgetmosterfash, station()["scene"][0].i());
    }

private:
    const Value& station() const { return table("post")[station_]; }
    bool hasItems() const { return heldOf(itemOf(station())) >= countOf(station()); }
    void showNeeds() {
        int64_t held = heldOf(itemOf(station()));
        lab_dj.text(zhuanHuan(level_));
        lab_dj.color(reachLvl(level_, Silently) ? Color::GREEN : Color::RED);
        tiaojian.text(table("item")[itemOf(station())].s("name") + " " + share(held, countOf(station())));
        tiaojian.color(hasItems() ? Color::GREEN : Color::RED);
    }
    void showLife(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> where) {
        if (where != station()["scene"][0].i()) return;
        bool isDead =
            any(monsters, [this](const EliteMonster& monster) { return monster.mid == boss_ && monster.mstate > 0; });
        lab_dj1.text(isDead ? "已死亡" : language(respawnedText));
        lab_dj1.color(isDead ? Color::RED : Color::ALIVE);
    }
    void go() {
        if (BossTiaoZhanMangeS::walk(station()["scene"][0].i(), boss_)) return UIopenManager::closeDialog(key);
        if (!reachLvl(level_, Aloud)) return;
        if (!hasItems()) return AlertCode(tooFew);
        MyAlert({going, station_, boss_});
    }
    static Asking going(int32_t station, int32_t boss) {
        const Value& row = table("post")[station];
        return {language(askToGo, countOf(row)), {BossTiaoZhanMangeS::ride, station, 0, row["scene"][0].i(), boss}};
    }

    int32_t level_ = 0, station_ = 0, boss_ = 0;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(item0, 8, 1, SlotLook{.offx = 3});
};

const Refusal bossProgress(Silent, {Events::send_geren_boss, Events::send_quanfu_boss});

// Rewards for the player's own bosses, and for those of the whole server.
struct BossControl : BaseControl {
    BossProgress geRenBoss, quanfuBoss;

    BossControl() {
        reply(Events::send_geren_boss, [this](const BossProgress& progress) {
            keep(geRenBoss, progress);
            SendEvent(Events::gerendaguaiboss_info);
        });
        reply(Events::send_quanfu_boss, [this](const BossProgress& progress) {
            keep(quanfuBoss, progress);
            SendEvent(Events::quanfudaguaiboss_info);
        });
        reply(claimOwnBossReward, [] { SendEvent(Events::send_geren_boss); });
        reply(claimSharedBossReward, [] { SendEvent(Events::send_quanfu_boss); });
    }
    void start() override {
        SendEvent(Events::send_geren_boss);
        SendEvent(Events::send_quanfu_boss);
    }
    void claim(int32_t type, int32_t row) {
        con.Send(type == ActivityVO::PlayerBoss ? claimOwnBossReward : claimSharedBossReward, row);
    }
    void keep(BossProgress& kept, const BossProgress& progress) {
        kept = progress;
        SendEvent(Events::upquanmingboss_tishi);
    }

    const BossProgress& of(int32_t type) const { return type == ActivityVO::PlayerBoss ? geRenBoss : quanfuBoss; }
    const Value& rowsOf(int32_t type) const {
        return table("back_boss")[type == ActivityVO::PlayerBoss ? "player" : "server"][std::max(of(type).dangwei, 1)];
    }
    int32_t kills(int32_t type, int32_t row) const { return valueOf(of(type).kills, row); }
    ActivityUtil::State state(int32_t type, int32_t row) const {
        if (any(of(type).taken, [&](const BossRow& taken) { return taken.index == row; })) return ActivityUtil::Done;
        return kills(type, row) >= rowsOf(type)[row].i("boss_num") ? ActivityUtil::Claimable : ActivityUtil::Unreached;
    }
    bool isDue(int32_t type) const {
        if (type == ActivityVO::FinalBoss) return false;
        for (int32_t row = 0; row < static_cast<int32_t>(rowsOf(type).size()); ++row)
            if (state(type, row) == ActivityUtil::Claimable) return true;
        return false;
    }
};
const Controller<BossControl> bossControl;
BossControl& bosses() { return session<BossControl>(); }
template <int32_t type> bool isDue() { return bosses().isDue(type); }
bool anyDue() { return isDue<ActivityVO::PlayerBoss>() || isDue<ActivityVO::ServerBoss>(); }

// For scripts.
const OfferAs bossRewards[] = {
    {"ActivityControlS.geRenBoss", &BossControl::geRenBoss},
    {"ActivityControlS.quanfuBoss", &BossControl::quanfuBoss},
    {"ActivityControlS.sendGerenbossInfo", [] { SendEvent(Events::send_geren_boss); }},
    {"ActivityControlS.sendQufubossInfo", [] { SendEvent(Events::send_quanfu_boss); }},
    {"ActivityControlS.sendGerenbossAward", [](int32_t row) { bosses().claim(ActivityVO::PlayerBoss, row); }},
    {"ActivityControlS.sendQufubossAward", [](int32_t row) { bosses().claim(ActivityVO::ServerBoss, row); }},
    {"ActivityControlS.bossDaGuaiboo", Told{anyDue}},
    {"QuanMingDaGuaiTishi.singleBossBoo", isDue<ActivityVO::PlayerBoss>},
    {"QuanMingDaGuaiTishi.AllBossBoo", isDue<ActivityVO::ServerBoss>},
    {"QuanMingDaGuaiTishi.getData",
     [](int32_t row, const Value& progress) {
         for (const Value& kills : progress["list2"].items())
             if (kills.i("index") == row) return kills;
         return Value();
     }},
};

struct QuanMingDaGuaiAnNiueItem : fuli_anniuUI {
    ActivityVO activity;
    void dataSource(const ActivityVO& shown) {
        activity = shown;
        lab_name.text(activity.name);
        followTishi(*this, width() - 24, 0,
                    [this] { return ActivityUtil::isNew(activity) || bosses().isDue(activity.type); });
    }
};

struct Reward {
    int32_t type = 0, index = 0;
};
struct QuanMingBossListItem : huodong_listUI {
    Reward shown{};
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(item1, 4, 1, SlotLook{.offx = 3});

    QuanMingBossListItem() {
        click(btn_tisheng, [this] { bosses().claim(shown.type, shown.index); });
    }
    void dataSource(const Reward& reward) {
        shown = reward;
        const Value& row = bosses().rowsOf(reward.type)[reward.index];
        int32_t needed = row.i("boss_num");
        item_name.text(row.s("miaoshu"));
        item_num.text(share(std::min(bosses().kills(reward.type, reward.index), needed), needed));
        setAwaditem(awards, row["award_item"], row["award_num"]);
        showClaim(btn_tisheng, yiwangcheng, bosses().state(reward.type, reward.index));
    }
    void dataSource(const Value& row) override {  // in a list of a script
        dataSource(Reward{row.i("stype"), row.i("index")});
    }
};

struct QuanMingBossView : quanmindaguai_1UI {
    int32_t type = 0;

    QuanMingBossView() { redrawOn(Events::upquanmingboss_tishi, &QuanMingBossView::redraw); }
    void dataSource(const Value& activity) override { show(activity.i("type")); }  // in a window of a script
    void show(int32_t shown) {
        type = shown;
        redraw();
    }
    void redraw() {
        std::vector<Reward> rewards;
        for (size_t i = 0; i < bosses().rowsOf(type).size(); ++i) rewards.push_back({type, static_cast<int32_t>(i)});
        sortBy(rewards,
               [](const Reward& reward) { return ActivityUtil::placeOf(bosses().state(reward.type, reward.index)); });
        list_cz.array<QuanMingBossListItem>(std::move(rewards));
    }
};

struct QuanMingDaGuaiView : quanmindaguaiUI {
    QuanMingBossView& rewards = neirong.add<QuanMingBossView>();
    ZhongJiBossView& last = neirong.add<ZhongJiBossView>();

    QuanMingDaGuaiView() {
        btnbox.selectHandler(then([this](int) { choose(); }));
        redrawOn(Events::upDateActivitybtn, &QuanMingDaGuaiView::redraw);
    }
    void startOver() override { btnbox.selectedIndex(-1); }
    void opened() override {
        bosses().start();
        redraw();
    }
    void redraw() {
        const auto& all = session<ActivityControlS>().bossData;
        btnbox.array<QuanMingDaGuaiAnNiueItem>(all);
        showIf(all.empty(), zanwu);
        showIf(!all.empty(), tou, neirong);
        btnbox.keep();
    }
    void choose() {
        const auto* chosen = btnbox.selectedItem<ActivityVO>();
        if (!chosen) return;
        const ActivityVO activity = *chosen;
        tou.show(activity);
        bool isLast = activity.type == ActivityVO::FinalBoss;
        showIf(isLast, last);
        showIf(!isLast, rewards);
        if (isLast) {
            session<ActivityControlS>().see(activity.type);
            last.show(activity);
        } else rewards.show(activity.type);
    }
};

const Registered<QuanMingDaGuaiView> quanMingDaGuaiView(key);
const OfferRow<QuanMingDaGuaiAnNiueItem, ActivityVO> bossButton;
const Running bossesRun(key, [] { return !session<ActivityControlS>().bossData.empty(); });
const RedDot dot(key, anyDue);

}  // namespace
