#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/Scenes.h"
#include "saiji_diUI.h"
#include "saiji_list1UI.h"
#include "saijiUI.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "script/Screen.h"

namespace {

const Screen<UIBase3D> awards("SaiJiAwardShow");

// The card of a division: some of its rewards, and the combat power that a player should have.
class SaiJiZhanShiItem : public saiji_list1UI {
public:
    SaiJiZhanShiItem() { award_.targetObj(0, width()); }
    void dataSource(const Value& division) override {
        const Value& season = SaiJiControl::getJsonData();
        setAward(season["show_item"][0][division.i()], season["fighting"]);
    }
    void setAward(const Value& items, const Value& fighting) {
        setAwaditem(award_, items, {});
        powerLabel.fillIn(fighting);
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1);
};

// The page with the three divisions of the season. The player chooses one and signs up for it. At the end of the season
// it shows the champions.
class SaiJiView : public saijiUI {
public:
    // Shows the rewards of each division, and connects the buttons and events.
    SaiJiView() {
        for (size_t i = 0; i < divisionImage.size(); ++i) {
            auto division = static_cast<int64_t>(i);
            rewardCard[i]->dataSource(Value(static_cast<int32_t>(division)));
            click(*divisionImage[i], [this, division] { select(static_cast<int32_t>(division)); });
        }
        click(signUpButton, [this] { MessageAlert({askToSignUp, division_}); });
        // Lets the player enter the season's camp only if he has signed up.
        click(enterButton, [] {
            bool isSignedUp = SaiJiControl::getDataObj().state3;
            if (isSignedUp) season().s_enterMap();
            else Alert("参赛资格不足");
        });
        click(rewardsButton, &SaiJiView::turnAwards);
        redrawOn(Events::MobileKuaFuMateState, &SaiJiView::refresh);
        addEvent(Events::r_saijidiyilist, &SaiJiView::showChampions);
    }
    void startOver() override { select(0); }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(Map_Saiji);
        refresh();
    }

private:
    void showChampions(const std::vector<PlayerCard>& champions) {
        for (size_t i = 0; i < championLabel.size(); ++i) {
            bool isKnown = i < champions.size() && champions[i].id;
            championLabel[i]->text(isKnown ? champions[i].chengzhuname : language(Texts::vacant));
        }
    }
    static Asking askToSignUp(int32_t division) {
        constexpr int32_t askForMonthText = 180307, tooLateText = -3523;
        if (SaiJiControl::now().getState() > SeasonCalendar::Points) {
            AlertCode(tooLateText);
            return Asking();
        }
        return {language(askForMonthText, SaiJiControl::divisionName(division)),
                {[](int32_t division) { season().s_baoMing(division); }, division}};
    }
    void select(int32_t division) {
        division_ = division;
        for (size_t i = 0; i < selectedImage.size(); ++i)
            selectedImage[i]->visible(static_cast<int32_t>(i) == division);
    }
    // Below each division stands one text: during the sign-up the number of its players, then the present stage, and in
    // the end the champion.
    void refresh() {
        const auto& state = SaiJiControl::getDataObj();
        bool isSignedUp = state.state3 > 0;
        signUpButton.disabled(isSignedUp);
        signUpButton.label(isSignedUp ? "已报名" : "报名");

        SeasonCalendar now = SaiJiControl::now();
        bool isForPoints = now.getState() == SeasonCalendar::Points;
        bool isKnockout = now.getState() == SeasonCalendar::Knockout && !now.isOver();
        constexpr const char* stageOfKnockout[] = {"16进8", "8进4", "半决赛", "决赛"};
        std::string stage = isForPoints ? "积分赛进行中" : stageOfKnockout[std::clamp(now.getTaotaiday(), 0, 3)];
        for (size_t i = 0; i < playersLabel.size(); ++i) {
            playersLabel[i]->visible(now.getState() == SeasonCalendar::SignUp);
            stageLabel[i]->visible(isForPoints || isKnockout);
            championLabel[i]->visible(now.isOver());
            playersLabel[i]->text("已报名 " + std::to_string(state.numArr[i]) + " 人");
            stageLabel[i]->text(stage);
        }
        if (now.isOver() && scene()) season().s_diyipaihang();  // asks the server for the champions
    }
    void turnAwards() {
        constexpr double distanceFromTop = 8;
        if (UIBase3D* openedPage = awards_.turn(distanceFromTop)) openedPage->dataSource(Value());
    }

    Sheet<UIBase3D>& awards_ = add<Sheet<UIBase3D>>([] { return awards.fresh(); });
    int32_t division_ = 0;
};

// The window of the season, with its five pages.
class SaiJiMaxView : public saiji_diUI {
public:
    SaiJiMaxView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<SaiJiView>(seasonTab);
        tabs_.additem(bracketTab, "SaiJiDuiZhenMaxView");
        tabs_.additem(rankingTab, "SaiJiPaiHang");
        tabs_.additem(shopTab, "SaiJiShop");
        tabs_.additem(rulesTab, "SaiJiGuiZeView");
        closesWithScene(*this);
    }
    void opened() override {
        season().buyShop(0, 0);
        tabs_.setindex(index, true);
    }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Registered<SaiJiMaxView> saiji("saiji");
const Registered<SaiJiZhanShiItem> saiJiZhanShiItem;
const OfferMember setAward("setAward", &SaiJiZhanShiItem::setAward);
const NpcEntrance gate(750, [](int32_t) { season().s_enterMap(); });

}  // namespace
