#include "features/mall/privileges/Privileges.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TabPane.h"
#include "vipUI.h"

namespace {

// What the player has for what he buys, and for the bosses that he has killed.
struct QuanLiView : vipUI {
    enum Tab { OfPrivileges, OfVip, Recharge, Cards, Sponsor };
    TabPane& tab = add<TabPane>();

    QuanLiView() {
        tab.setPosition(20, 112);
        tab.additem(btn_duihuan, "TequanView");
        tab.additem(but_1, "vipView");
        tab.additem(btn_chongzhi);  // hidden: nobody sells ingots here
        tab.additem(btn_04, "XinTouZiLiCaiView");
        tab.additem(btn_zanzhu, "ZanZhuChongzhiView");
    }
    // One asks for a tab by its number, or for an activity of the last one by its id.
    void opened() override {
        tab.refreashButton();
        tab.setindex(index == Recharge ? OfPrivileges : std::clamp<int>(index, OfPrivileges, Sponsor), true);
        auto* group = dynamic_cast<ActivityGroupPage*>(tab.getSelectComponent());
        if (group && index > Sponsor) group->showGroup(index);
    }
    // Whoever has seen that there are gifts isn't told again today.
    void close(const std::string& type = {}) override {
        vipUI::close(type);
        if (auto& states = session<Privileges>(); states.hasGift()) *states.fristLi = true;
    }
};

const Registered<QuanLiView> quanli("quanli");
const RedDot sponsor("quanli", QuanLiView::Sponsor,
                     [] { return session<XinHuoDongGanS>().hasDot(XinHuoDongGanS::Sponsor); });

}  // namespace
