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

constexpr const char* panelKey = "quanmingdaguai";
enum : int32_t { respawnedText = 17008, tooFewText = 180318, askToGo };

// The item that a portal takes, and how many of it. `portal` is a row of the table "post".
int32_t itemOf(const Value& portal) { return portal["type1"][0].i(); }
int32_t countOf(const Value& portal) { return portal["type1_num"][0].i(); }

// The page of the final boss (终极首领): the level and the items that the player needs to go there, the rewards, and
// whether the boss is alive. The text of the activity has the form "level|portal|boss".
class ZhongJiBossView : public zhongjibossUI {
public:
    ZhongJiBossView() {
        BossActionControl(podium.figure);
        rewards_.targetObj(rewardSlotImage.x(), 560);
        click(goButton, &ZhongJiBossView::go);
        ConnectionManager::getConnection().addEventListener(wire::answerTo(listElites),
                                                            MessageListener::to(*this, &ZhongJiBossView::showLife));
        addEvent(Events::eqdata_update, [this] {
            if (portal_) showNeeds();
        });
    }
    void dataSource(const Value& given) override {  // called when a script's window has the page
        for (const ActivityVO& boss : session<ActivityControlS>().bossActivities)
            if (boss.id == given.i("id")) return show(boss);
    }
    void show(const ActivityVO& activity) {
        int32_t shownBoss = boss_;
        readNumbers(activity.info);
        if (boss_ != shownBoss) lifeLabel.text("");  // until the server has said whether this boss is alive
        const Value &boss = table("robot")[boss_], &reward = table("backstage_award_info")[activity.type][0];
        bossLabel.text(boss.s("name") + "  " + zhuanHuan(boss.i("lvl")));
        podium.show(std::to_string(boss_));
        setAwaditem(rewards_, reward["award_items"], reward["award_num"], false);
        showNeeds();
        SendEvent(Events::sgetmosterfash, sceneId());
    }

private:
    void readNumbers(const std::string& info) {
        std::vector<std::string_view> fields = split(info, '|');
        fields.resize(3);
        auto numberOf = [](std::string_view field) { return Value(std::string(field)).i(); };
        level_ = numberOf(fields[0]);
        portal_ = numberOf(fields[1]);
        boss_ = numberOf(fields[2]);
    }
    const Value& portal() const { return table("post")[portal_]; }
    int32_t sceneId() const { return portal()["scene"][0].i(); }
    bool hasItems() const { return heldOf(itemOf(portal())) >= countOf(portal()); }
    void showNeeds() {
        int64_t held = heldOf(itemOf(portal()));
        levelLabel.text(zhuanHuan(level_));
        levelLabel.color(reachLvl(level_, Silently) ? Color::GREEN : Color::RED);
        itemsLabel.text(table("item")[itemOf(portal())].s("name") + " " + share(held, countOf(portal())));
        itemsLabel.color(hasItems() ? Color::GREEN : Color::RED);
    }
    // Called when the server has listed the bosses of a scene.
    void showLife(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> scene) {
        if (scene != sceneId()) return;
        bool isDead =
            any(monsters, [this](const EliteMonster& monster) { return monster.mid == boss_ && monster.mstate > 0; });
        lifeLabel.text(isDead ? "已死亡" : language(respawnedText));
        lifeLabel.color(isDead ? Color::RED : Color::ALIVE);
    }
    // A player who is already in the boss's scene walks to the boss. Otherwise he pays for the portal.
    void go() {
        bool isWalking = BossTiaoZhanMangeS::walk(sceneId(), boss_);
        if (isWalking) return UIopenManager::closeDialog(panelKey);
        if (!reachLvl(level_, Aloud)) return;
        if (!hasItems()) return AlertCode(tooFewText);
        MyAlert({going, portal_, boss_});
    }
    static Asking going(int32_t portal, int32_t boss) {
        const Value& row = table("post")[portal];
        return {language(askToGo, countOf(row)), {BossTiaoZhanMangeS::ride, portal, 0, row["scene"][0].i(), boss}};
    }

    int32_t level_ = 0;   // the level that the player needs
    int32_t portal_ = 0;  // a row of the table "post"; 0 until an activity was shown
    int32_t boss_ = 0;    // a row of the table "robot"
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardSlotImage, 8, 1, SlotLook{.offx = 3});
};

const Refusal bossProgress(Silent, {Events::send_geren_boss, Events::send_quanfu_boss});

// Keeps how many bosses the player has killed, and how many all players of the server have killed. There are rewards
// for both. `type` is PlayerBoss or ServerBoss.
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
    void keep(BossProgress& target, const BossProgress& progress) {
        target = progress;
        SendEvent(Events::upquanmingboss_tishi);
    }

    const BossProgress& of(int32_t type) const { return type == ActivityVO::PlayerBoss ? geRenBoss : quanfuBoss; }
    // The rewards of the present tier.
    const Value& rewardsOf(int32_t type) const {
        const char* kind = type == ActivityVO::PlayerBoss ? "player" : "server";
        return table("back_boss")[kind][std::max(of(type).dangwei, 1)];
    }
    int32_t kills(int32_t type, int32_t row) const { return valueOf(of(type).kills, row); }
    ActivityUtil::State state(int32_t type, int32_t row) const {
        if (findIn(of(type).taken, row, &BossRow::index)) return ActivityUtil::Done;
        int32_t neededKills = rewardsOf(type)[row].i("boss_num");
        return kills(type, row) >= neededKills ? ActivityUtil::Claimable : ActivityUtil::Unreached;
    }
    // Whether the player can claim a reward.
    bool isDue(int32_t type) const {
        if (type == ActivityVO::FinalBoss) return false;
        for (int32_t row = 0; row < static_cast<int32_t>(rewardsOf(type).size()); ++row)
            if (state(type, row) == ActivityUtil::Claimable) return true;
        return false;
    }
};
const Controller<BossControl> bossControl;
BossControl& bosses() { return session<BossControl>(); }
template <int32_t type> bool isDue() { return bosses().isDue(type); }
bool isAnyBossRewardDue() { return isDue<ActivityVO::PlayerBoss>() || isDue<ActivityVO::ServerBoss>(); }

// For scripts.
const OfferAs bossRewards[] = {
    {"ActivityControlS.geRenBoss", &BossControl::geRenBoss},
    {"ActivityControlS.quanfuBoss", &BossControl::quanfuBoss},
    {"ActivityControlS.sendGerenbossInfo", [] { SendEvent(Events::send_geren_boss); }},
    {"ActivityControlS.sendQufubossInfo", [] { SendEvent(Events::send_quanfu_boss); }},
    {"ActivityControlS.sendGerenbossAward", [](int32_t row) { bosses().claim(ActivityVO::PlayerBoss, row); }},
    {"ActivityControlS.sendQufubossAward", [](int32_t row) { bosses().claim(ActivityVO::ServerBoss, row); }},
    {"ActivityControlS.bossDaGuaiboo", Told{isAnyBossRewardDue}},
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
    void dataSource(const ActivityVO& shownActivity) {
        activity = shownActivity;
        lab_name.text(activity.name);
        followTishi(*this, width() - 24, 0,
                    [this] { return ActivityUtil::isNew(activity) || bosses().isDue(activity.type); });
    }
};

struct BossReward {
    int32_t type = 0, index = 0;  // PlayerBoss or ServerBoss, and the row in the table
};
struct QuanMingBossListItem : huodong_listUI {
    BossReward shown{};
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 4, 1, SlotLook{.offx = 3});

    QuanMingBossListItem() {
        click(claimButton, [this] { bosses().claim(shown.type, shown.index); });
    }
    void dataSource(const BossReward& reward) {
        shown = reward;
        const Value& row = bosses().rewardsOf(reward.type)[reward.index];
        int32_t neededKills = row.i("boss_num"), kills = bosses().kills(reward.type, reward.index);
        goalLabel.text(row.s("miaoshu"));
        progressLabel.text(share(std::min(kills, neededKills), neededKills));
        setAwaditem(rewards, row["award_item"], row["award_num"]);
        showClaim(claimButton, claimedImage, bosses().state(reward.type, reward.index));
    }
    void dataSource(const Value& row) override {  // called when a script's list has this row
        dataSource(BossReward{row.i("stype"), row.i("index")});
    }
};

// The page with the rewards for killed bosses.
struct QuanMingBossView : quanmindaguai_1UI {
    int32_t type = 0;  // PlayerBoss or ServerBoss

    QuanMingBossView() { redrawOn(Events::upquanmingboss_tishi, &QuanMingBossView::redraw); }
    void dataSource(const Value& activity) override { show(activity.i("type")); }  // in a window of a script
    void show(int32_t shownType) {
        type = shownType;
        redraw();
    }
    void redraw() {
        std::vector<BossReward> rewards;
        for (size_t i = 0; i < bosses().rewardsOf(type).size(); ++i) rewards.push_back({type, static_cast<int32_t>(i)});
        sortBy(rewards, [](const BossReward& reward) {
            return ActivityUtil::placeOf(bosses().state(reward.type, reward.index));
        });
        rewardList.array<QuanMingBossListItem>(std::move(rewards));
    }
};

// The window of the activities for killing bosses (全民打怪): a list of them, and the page of the selected one.
struct QuanMingDaGuaiView : quanmindaguaiUI {
    QuanMingBossView& rewardPage = pageBox.add<QuanMingBossView>();
    ZhongJiBossView& finalBossPage = pageBox.add<ZhongJiBossView>();

    QuanMingDaGuaiView() {
        activityList.selectHandler(then([this](int) { showSelected(); }));
        redrawOn(Events::upDateActivitybtn, &QuanMingDaGuaiView::redraw);
    }
    void startOver() override { activityList.selectedIndex(-1); }
    void opened() override {
        bosses().start();
        redraw();
    }
    void redraw() {
        const auto& activities = session<ActivityControlS>().bossActivities;
        activityList.array<QuanMingDaGuaiAnNiueItem>(activities);
        showIf(activities.empty(), noActivityImage);
        showIf(!activities.empty(), activityHead, pageBox);
        activityList.keep();
    }
    // Shows the page of the selected activity: the one for the final boss, or the one with rewards for killed bosses.
    void showSelected() {
        const auto* selected = activityList.selectedItem<ActivityVO>();
        if (!selected) return;
        const ActivityVO activity = *selected;  // a copy: see() can renew the list
        activityHead.show(activity);
        bool isFinalBoss = activity.type == ActivityVO::FinalBoss;
        showIf(isFinalBoss, finalBossPage);
        showIf(!isFinalBoss, rewardPage);
        if (isFinalBoss) {
            session<ActivityControlS>().see(activity.type);
            finalBossPage.show(activity);
        } else {
            rewardPage.show(activity.type);
        }
    }
};

const Registered<QuanMingDaGuaiView> quanMingDaGuaiView(panelKey);
const OfferRow<QuanMingDaGuaiAnNiueItem, ActivityVO> bossButton;
const Running bossesRun(panelKey, [] { return !session<ActivityControlS>().bossActivities.empty(); });
const RedDot dot(panelKey, isAnyBossRewardDue);

}  // namespace
