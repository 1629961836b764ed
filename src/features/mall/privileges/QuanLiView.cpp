#include "features/mall/privileges/Privileges.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TabPane.h"
#include "vipUI.h"

namespace {

// The window of the VIP levels and privileges (特权). The other tabs are for buying ingots and for special offers.
struct QuanLiView : vipUI {
    enum Tab { OfPrivileges, OfVip, Recharge, Cards, Sponsor };
    TabPane& tab = add<TabPane>();

    QuanLiView() {
        tab.setPosition(20, 112);
        tab.additem(privilegesTabButton, "TequanView");
        tab.additem(vipTabButton, "vipView");
        tab.additem(rechargeTabButton);  // it stays hidden, because the game sells no ingots
        tab.additem(cardsTabButton, "XinTouZiLiCaiView");
        tab.additem(sponsorTabButton, "ZanZhuChongzhiView");
    }
    // `index` is a tab, or the id of an activity on the last tab. In place of the tab for buying ingots, which is
    // hidden, the first tab is shown.
    void opened() override {
        tab.refreashButton();
        tab.setindex(index == Recharge ? OfPrivileges : std::clamp<int>(index, OfPrivileges, Sponsor), true);
        auto* group = dynamic_cast<ActivityGroupPage*>(tab.getSelectComponent());
        if (group && index > Sponsor) group->showGroup(index);
    }
    // When the player has opened the window, the gift packs have no red dot any more until tomorrow.
    void close(const std::string& type = {}) override {
        vipUI::close(type);
        auto& privileges = session<Privileges>();
        if (privileges.hasGift()) *privileges.fristLi = true;
    }
};

const Registered<QuanLiView> quanli("quanli");
const RedDot sponsor("quanli", QuanLiView::Sponsor,
                     [] { return session<XinHuoDongGanS>().hasDot(XinHuoDongGanS::Sponsor); });

}  // namespace
