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

// Whoever comes alone may wait for others, or pay to be helped at once.
class TeamFubenZhuLiAlert : public zhuliUI {
public:
    TeamFubenZhuLiAlert() {
        closeOther = false;
        click(but_huodong, [this] {
            close("ok");
            first_();
        });
        click(but_chongzhi, [this] {
            close("ok");
            agree(chongzhi.text(), second_);
        });
    }
    void alertText(const Order& first, const Rule& second) {
        chongzhi.text(second().text);
        first_ = first;
        second_ = second;
        popup();
    }

private:
    Order first_;
    Rule second_;
};

// The dungeons, what each asks for and brings, and the ways into it.
class TeamFuBenView : public tuanduifuben_fubenUI {
public:
    TeamFuBenView() {
        BossActionControl(podium.figure);
        list_boss.selectHandler(then(&TeamFuBenView::select));
        click(lab_jr, &TeamFuBenView::enterWithTeam);
        click(lab_pp, &TeamFuBenView::signUp);
        click(lab_pp2, [this] { SendEvent(Events::teamfuben_baomingOrStateOrJion, fubenIds_, 0, 0); });
        redrawOn(Events::upteamfuben_pipeistate, &TeamFuBenView::showState);
        addEvent(Events::r_teamfuben_paimingInfo,
                 [this](const OwnPlace&, const std::vector<RankedTeam>& rows, int32_t dungeon) {
                     if (dungeon != fubenIds_) return;
                     showIf(!rows.empty(), jl);
                     if (!rows.empty()) jl.fillIn(DateUtil::getPeriodTimes(rows[0].times));
                 });
    }
    void dataSource(const Value&) override {
        list_boss.array<TeamFuBenListItem>(teams().FubenList());
        list_boss.choose(0);
    }

private:
    const Value& row() const { return table("kf_battle")[fubenIds_]; }

    void select(int) {
        auto* id = list_boss.selectedItem<int32_t>();
        if (!id) return;
        if (fubenIds_ != *id) {
            fubenIds_ = *id;
            showIf(false, jl);  // it shows the best time of the dungeon that was selected before
        }
        showState();
        teams().s_State(fubenIds_);
        teams().sendFubenPaiMing(fubenIds_);
    }
    void showState() {
        if (!fubenIds_) return;
        const BattlegroundState& state = teams().stateOf(fubenIds_);
        boss_img.text(table("robot")[row().i("xianshiboss")].s("name"));
        podium.show(row().s("xianshiboss"));
        setAwaditem(award_, row()["show_item"], {});
        lab_dj.fillIn(row().s("min_people"));
        intolvl.fillIn(row().s("xianzhi_lvl"));
        lab_tj.fillIn(std::max(row().i("times") - state.awardnum, 0));
        time.text(clock(row().i("open")) + " -- " + clock(row().i("close")));
        showIf(state.state == 1, lab_pp2, ppz);
        showIf(state.state != 1, lab_pp);
    }
    static std::string clock(int32_t time) { return DateUtil::getPeriodTimes(time / 100 * 3600 + time % 100 * 60); }

    void enterWithTeam() {
        const auto& team = session<TeamDataManager>();
        if (!team.isTeam()) return UIopenManager::Open({"zudui", 1});
        int32_t least = row().i("min_people");
        if (static_cast<int32_t>(team.values().size()) < least)
            return Alert("队伍人数不满足" + std::to_string(least) + "人");
        teams().isBaoMing = true;
        SendEvent(Events::teamfuben_baomingOrStateOrJion, fubenIds_, 1, 1);
    }
    void signUp() { session<TeamFubenZhuLiAlert>().alertText({wait, fubenIds_}, {goAlone, fubenIds_}); }
    static Asking goAlone(int32_t dungeon) {
        const Value& row = table("kf_battle")[dungeon];
        bool hasReward = teams().stateOf(dungeon).awardnum < row.i("times");
        std::string text =
            hasReward ? language(helpText) : "今天的奖励已经领完，这次通关不会再有奖励。仍要花费{0}元宝进入吗？";
        Order go{Events::teamfuben_baomingSingleGoto, dungeon};
        Asking alone = paying({MoneyUtil::Yuanbao, row.i("enter_gold")}, text, go);
        if (alone.text.empty()) alone.text = fillIn(text, {"0"});  // he reads it beside the other way
        return alone;
    }
    static void wait(int32_t dungeon) {
        if (session<TeamDataManager>().isTeam()) return AlertCode(alreadyInTeam);
        SendEvent(Events::teamfuben_baomingOrStateOrJion, dungeon, 1, 0);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item0, 4, 2, SlotLook{.offx = 4, .offy = 4});
    int32_t fubenIds_ = 0;
};

class TuanDuiFuBenDi : public tuanduifubenUI {
public:
    TuanDuiFuBenDi() {
        tabs_.setPosition(20, 104);
        tabs_.additem<TeamFuBenView>(but_fuben);
        tabs_.additem(but_paiming, "TeamFuBenPaiMingView");
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    TabPane& tabs_ = add<TabPane>();
};

// For scripts.
const OfferMember asksWhich("alertText", [](TeamFubenZhuLiAlert& alert, std::string text, Order first, Order second) {
    auto asks = [](const std::string& text, const Order& second) -> Asking { return {text, second}; };
    alert.alertText(first, {asks, text, second});
});

const Registered<TuanDuiFuBenDi> fromBar("teamfuben");
const Registered<TuanDuiFuBenDi> fromLinks("tuanduifuben");
const NpcService captain(keeperOfTeams,
                         [](int32_t npc) { openAt(npc, {.type = "teamfuben", .action = MenuParams::OPEN}); });

}  // namespace
