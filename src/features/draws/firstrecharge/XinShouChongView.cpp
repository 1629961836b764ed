/*
 * Offers three packs of one activity behind tabs, with a single button that claims the selected
 * pack or leads to buying ingots. The tab index, 0 to 2, is also the number under which the
 * activity keeps the pack's state. The window stores no states itself: redraw() reads them afresh
 * from the session, after a change of tab as well as after a new activity list.
 */
#include "features/draws/firstrecharge/events.h"
#include "gamedata/modelOf.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/panels/buttons.h"
#include "screens/panels/events.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"
#include "shoucicongzhiUI.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

// The window with the rewards for buying ingots for the first time (首充): a pack for the same day, and two packs for
// the days after it. There is a tab for each pack.
class XinShouChongView : public shoucicongzhiUI {
public:
    XinShouChongView() {
        tabs_.addBtnArr({&packButton1, &packButton2, &packButton3});
        rewards_.targetObj(packButton1.x(), packButton3.x() + packButton3.width() - packButton1.x());
        click(claimButton, &XinShouChongView::claimOrRecharge);
        addEvent(Events::return_xinshouchong, &XinShouChongView::finishClaim);
        redrawOn(Events::return_xinhuodonglist, &XinShouChongView::redraw);
    }
    void opened() override {
        figureClip.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
        tabs_.setindex(tabs_.index(), true);
    }

private:
    static int32_t stateOf(int tab) { return session<All>().stateOf(All::XinShouChongId, tab); }
    void redraw() {
        UIButton* buttons[] = {&packButton1, &packButton2, &packButton3};
        for (int tab = 0; tab < 3; ++tab)
            followTishi(*buttons[tab], 124, 2, [tab] { return stateOf(tab) == XinHuoDong::Claimable; });
        auto rows = session<All>().getOtherHDArr(All::XinShouChongId);
        int tab = tabs_.index();
        // The marks on the tabs are set before this check, so they stay current even when no row
        // or tab can be shown.
        if (rows.empty() || tab < 0) return;
        const Value& row = rows[0].row;  // has the items of all packs
        // Tab 0 uses the award columns. Tabs 1 and 2 use entries 0 and 1 of the consume columns,
        // hence `tab - 1`.
        if (tab) setAwaditem(rewards_, row["consume_item"][tab - 1], row["consume_num"][tab - 1]);
        else setAwaditem(rewards_, row["award_items"], row["award_num"]);
        showButton(stateOf(tab));
    }
    // Pack 0 tells whether the player has recharged, whichever tab is selected. With pack 2 at
    // NotYet, the button leads to recharging while pack 0 is NotYet too, and is disabled with a
    // note afterwards.
    void showButton(int32_t state) {
        bool hasRecharged = stateOf(0) != XinHuoDong::NotYet;
        bool isClaimable = state == XinHuoDong::Claimable, isTaken = state == XinHuoDong::Taken;
        bool isWaiting = hasRecharged && !isClaimable && !isTaken;  // the day of the pack hasn't come yet
        claimButton.label(hasRecharged ? "领取" : "前往充值");
        claimButton.disabled(hasRecharged && !isClaimable);
        notYetLabel.text(isWaiting ? "还没有到领取的日子" : "");
        showIf(!isTaken, claimButton);
        showIf(isTaken, claimedImage);
        ObjFilterUtil::showEffect(claimButton, !hasRecharged || isClaimable);
    }
    // A pack whose day hasn't come can't lead to recharging from here, as showButton() has
    // disabled the button.
    void claimOrRecharge() {
        if (stateOf(tabs_.index()) == XinHuoDong::Claimable)
            All::sendDatas(All::XinShouChongId, tabs_.index(), All::FirstRecharge);
        else MoneyUtil::chongzhi();
    }
    void finishClaim(int32_t, int32_t, bool) {
        if (Recharges::shouchon() == Recharges::Over) close();
        else redraw();
    }

    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardSlotImage, 6, 1, SlotLook{.offx = 14, .big = true});
    // Declared after rewards_, because its callback runs redraw(), which fills them.
    TabPane& tabs_ = add<TabPane>(then([this](int) { redraw(); }), false);
};
const Registered<XinShouChongView> xinshouchong("xinshouchong");
const ButtonPicture buttonPicture("xinshouchong", [] {
    return std::string(Recharges::shouchon() == Recharges::Over ? "" : "png.zhukong.you.btn_jinrichongzhi");
});

}  // namespace
