#include "baozhangUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"

namespace {

// The hunt for treasures: draws, what their points buy, who found what, and the warehouse in which it waits.
struct BaozangNewView : baozhangUI {
    TabPane& tabs = add<TabPane>(then([this](int) { tabs.getSelectComponent()->dataSource(Value()); }));

    BaozangNewView() {
        tabs.setPosition(20, 104);
        tabs.additem(but_1, "BaoZangView");
        tabs.additem(btn_duihuan, "BaoDuiHuanView");
        tabs.additem(btn_3, "BaozangJiluView");
        tabs.additem(btn_bwck, "BaoZangcangku");
        tabs.additem(btn_mibao, "BaoZangMiBaoView");
        for (Event event : {Event("baozangxian"), Event("jifenchange"), Event("s_baozangduihuangan")})
            redrawOn(event, &BaozangNewView::showDots);
    }
    void show() override {
        baozhangUI::show();
        SendEvent("s_tabaojifen");
        SendEvent("send_baozangmibao_info");
        tabs.setindex(index, true);
        showDots();
    }
    void close(const std::string& type = {}) override {
        baozhangUI::close(type);
        SendEvent("closebaozang");
    }
    void showDots() {
        auto dot = [](UIButton& button, bool on) { showTishi(button, on, button.width() - 26, 2); };
        dot(but_1, BaozangGan::tokens() > 0);
        dot(btn_duihuan, BaozangGan::isduiHuanBoo());
        dot(btn_bwck, BaozangGan::isCangBoo());
        dot(btn_mibao, MibaoMangeMain::isBooGan());
    }
};

const Registered<BaozangNewView> baozang(MenuParams::Baozang);

}  // namespace
