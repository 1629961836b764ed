#include "features/dungeons/team/events.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "features/dungeons/team/TeamFuBenListItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/TeamDataManager.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "tuanduifuben_fubenUI.h"
#include "tuanduifubenUI.h"
#include "zhuliUI.h"

namespace {

constexpr int32_t helpText = 180198, alreadyInTeam = -3105, keeperOfTeams = 760;

TeamFuBenControl& teams() { return session<TeamFuBenControl>(); }

// Asks a player without a team whether he wants to wait for other players, or to pay for entering alone.
class TeamFubenZhuLiAlert : public zhuliUI {
public:
    TeamFubenZhuLiAlert() {
        closeOther = false;
        click(waitButton, [this] {
            close("ok");
            wait_();
        });
        click(enterButton, [this] {
            close("ok");
            agree(questionLabel.text(), enterAlone_);
        });
    }
    void alertText(const Order& wait, const Rule& enterAlone) {
        questionLabel.text(enterAlone().text);
        wait_ = wait;
        enterAlone_ = enterAlone;
        popup();
    }

private:
    Order wait_;
    Rule enterAlone_;
};

// The page with the team dungeons: their conditions and rewards, and buttons for signing up.
class TeamFuBenView : public tuanduifuben_fubenUI {
public:
    TeamFuBenView() {
        BossActionControl(podium.figure);
        dungeonsList.selectHandler(then(&TeamFuBenView::select));
        click(enterButton, &TeamFuBenView::enterWithTeam);
        click(signUpButton, &TeamFuBenView::signUp);
        click(cancelButton, [this] { SendEvent(Events::teamfuben_baomingOrStateOrJion, fubenIds_, 0, 0); });
        redrawOn(Events::upteamfuben_pipeistate, &TeamFuBenView::showState);
        addEvent(Events::r_teamfuben_paimingInfo, &TeamFuBenView::showBestTime);
    }
    void dataSource(const Value&) override {
        dungeonsList.array<TeamFuBenListItem>(teams().FubenList());
        dungeonsList.choose(0);
    }

private:
    const Value& row() const { return table("kf_battle")[fubenIds_]; }

    void showBestTime(const OwnPlace&, const std::vector<RankedTeam>& ranking, int32_t dungeon) {
        if (dungeon != fubenIds_) return;
        showIf(!ranking.empty(), bestTimeLabel);
        if (!ranking.empty()) bestTimeLabel.fillIn(DateUtil::getPeriodTimes(ranking[0].times));
    }
    void select(int) {
        auto* dungeon = dungeonsList.selectedItem<int32_t>();
        if (!dungeon) return;
        if (fubenIds_ != *dungeon) {
            fubenIds_ = *dungeon;
            showIf(false, bestTimeLabel);  // it shows the best time of the dungeon that was selected before
        }
        showState();
        teams().s_State(fubenIds_);
        teams().sendFubenPaiMing(fubenIds_);
    }
    // Shows the selected dungeon with its boss, rewards and conditions. While the player waits for team mates, the
    // button for signing up is replaced by the one that cancels it.
    void showState() {
        if (!fubenIds_) return;  // no dungeon is selected yet
        const BattlegroundState& state = teams().stateOf(fubenIds_);
        bossLabel.text(table("robot")[row().i("xianshiboss")].s("name"));
        podium.show(row().s("xianshiboss"));
        setAwaditem(award_, row()["show_item"], {});
        playersLabel.fillIn(row().s("min_people"));
        levelLabel.fillIn(row().s("xianzhi_lvl"));
        rewardsLeftLabel.fillIn(std::max(row().i("times") - state.awardnum, 0));
        hoursLabel.text(clockText(row().i("open")) + " -- " + clockText(row().i("close")));
        bool isWaiting = state.state == 1;
        showIf(isWaiting, cancelButton, waitingLabel);
        showIf(!isWaiting, signUpButton);
    }
    // In the table a time is written as 100 * hours + minutes.
    static std::string clockText(int32_t time) {
        int32_t hours = time / 100, minutes = time % 100;
        return DateUtil::getPeriodTimes(hours * 3600 + minutes * 60);
    }

    void enterWithTeam() {
        const auto& team = session<TeamDataManager>();
        if (!team.isTeam()) return UIopenManager::Open({"zudui", 1});
        int32_t playersNeeded = row().i("min_people");
        if (static_cast<int32_t>(team.values().size()) < playersNeeded)
            return Alert("队伍人数不满足" + std::to_string(playersNeeded) + "人");
        teams().isBaoMing = true;
        SendEvent(Events::teamfuben_baomingOrStateOrJion, fubenIds_, 1, 1);
    }
    void signUp() { session<TeamFubenZhuLiAlert>().alertText({wait, fubenIds_}, {askToGoAlone, fubenIds_}); }
    static Asking askToGoAlone(int32_t dungeon) {
        const Value& row = table("kf_battle")[dungeon];
        bool hasReward = teams().stateOf(dungeon).awardnum < row.i("times");
        std::string text =
            hasReward ? language(helpText) : "今天的奖励已经领完，这次通关不会再有奖励。仍要花费{0}元宝进入吗？";
        Order go{Events::teamfuben_baomingSingleGoto, dungeon};
        Asking question = paying({MoneyUtil::Yuanbao, row.i("enter_gold")}, text, go);
        // If entering is free, paying() returns no question. The window needs its text all the same, because the player
        // also chooses there between waiting and entering.
        if (question.text.empty()) question.text = fillIn(text, {"0"});
        return question;
    }
    static void wait(int32_t dungeon) {
        if (session<TeamDataManager>().isTeam()) return AlertCode(alreadyInTeam);
        SendEvent(Events::teamfuben_baomingOrStateOrJion, dungeon, 1, 0);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 2, SlotLook{.offx = 4, .offy = 4});
    int32_t fubenIds_ = 0;
};

// The window of the team dungeons, with their list and their rankings.
class TuanDuiFuBenDi : public tuanduifubenUI {
public:
    TuanDuiFuBenDi() {
        tabs_.setPosition(20, 104);
        tabs_.additem<TeamFuBenView>(dungeonsTab);
        tabs_.additem(rankingTab, "TeamFuBenPaiMingView");
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    TabPane& tabs_ = add<TabPane>();
};

// For scripts.
const OfferMember asksWhich("alertText", [](TeamFubenZhuLiAlert& alert, std::string text, Order first, Order second) {
    auto askWithText = [](const std::string& text, const Order& second) -> Asking { return {text, second}; };
    alert.alertText(first, {askWithText, text, second});
});

const Registered<TuanDuiFuBenDi> fromBar("teamfuben");
const Registered<TuanDuiFuBenDi> fromLinks("tuanduifuben");
const NpcService captain(keeperOfTeams,
                         [](int32_t npc) { openAt(npc, {.type = "teamfuben", .action = MenuParams::OPEN}); });

}  // namespace
