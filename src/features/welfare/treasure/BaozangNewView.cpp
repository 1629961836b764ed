#include "baozhangUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TabPane.h"
#include "world/notices/events.h"

namespace {

// The hunt for treasures: draws, what their points buy, who found what, and the warehouse in which it waits.
struct BaozangNewView : baozhangUI {
    TabPane& tabs = add<TabPane>(then([this](int) {
        if (arrow) arrow->removeFromParent();
        tabs.getSelectComponent()->dataSource(Value());
    }));
    std::shared_ptr<NewbieView> arrow;  // to the warehouse, after the first draw

    BaozangNewView() {
        tabs.setPosition(20, 104);
        tabs.additem(but_1, "BaoZangView");
        tabs.additem(btn_duihuan, "BaoDuiHuanView");
        tabs.additem(btn_3, "BaozangJiluView");
        tabs.additem(btn_bwck, "BaoZangcangku");
        tabs.additem(btn_mibao, "BaoZangMiBaoView");
        addEvent(Events::baozangnewbie, [this] {
            arrow = make<NewbieView>();
            arrow->showDis(btn_bwck, NewbieView::Above);
        });
        redrawOn({Events::baozangxian, Events::jifenchange, Events::s_baozangduihuangan}, &BaozangNewView::showDots);
    }
    void show() override {
        baozhangUI::show();
        SendEvent(Events::s_tabaojifen);
        SendEvent(Events::send_baozangmibao_info);
        SendEvent(Events::send_mibaojilus);
        tabs.setindex(index, true);
        showDots();
    }
    void close(const std::string& type = {}) override {
        baozhangUI::close(type);
        SendEvent(Events::closebaozang);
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
