#include "features/mall/privileges/TequanView.h"
#include "features/mall/privileges/vipView.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "vipUI.h"

namespace {

// What the player has for what he buys, and for the bosses that he has killed.
struct QuanLiView : vipUI {
    TabPane& tab = add<TabPane>();

    QuanLiView() {
        tab.setPosition(20, 76);
        tab.additem<TequanView>(btn_duihuan);
        tab.additem<vipView>(but_1);
        redrawOn("zuoshangvip1", &QuanLiView::upDateTIshi);
        redrawOn("viplibaotishi", &QuanLiView::upDateTIshi);
    }
    void show() override {
        vipUI::show();
        tab.setindex(std::clamp(index, 0, 1), true);
        upDateTIshi();
    }
    // Whoever has seen that there are gifts isn't told again today.
    void close(const std::string& type = {}) override {
        vipUI::close(type);
        auto& states = session<Privileges>();
        if (!states.hasGift()) return;
        states.fristLi = true;
        SendEvent("send_vip_libaoTi");
    }
    void upDateTIshi() {
        showTishi(btn_duihuan, RedDot::isOn(MenuParams::QUANLI, 0), btn_duihuan.width() - 24, -2);
        showTishi(but_1, RedDot::isOn(MenuParams::QUANLI, 1), but_1.width() - 24, -2);
    }
};

const Registered<QuanLiView> quanli(MenuParams::QUANLI);

}  // namespace
