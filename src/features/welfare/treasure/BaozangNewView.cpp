#include "baozhangUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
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
        followTishi(but_1, but_1.width() - 26, 2, [] { return BaozangGan::tokens() > 0; });
        followTishi(btn_duihuan, btn_duihuan.width() - 26, 2, BaozangGan::isduiHuanBoo);
        followTishi(btn_bwck, btn_bwck.width() - 26, 2, BaozangGan::isCangBoo);
        followTishi(btn_mibao, btn_mibao.width() - 26, 2, MibaoMangeMain::isBooGan);
    }
    void opened() override {
        SendEvent(Events::s_tabaojifen);
        SendEvent(Events::send_baozangmibao_info);
        SendEvent(Events::send_mibaojilus);
        tabs.setindex(index, true);
    }
    void close(const std::string& type = {}) override {
        baozhangUI::close(type);
        SendEvent(Events::closebaozang);
    }
};

const Registered<BaozangNewView> baozang("baozang");
const OfferMember showsPage(
    "setShowIndex", [](BaozangNewView& view, int page) { view.tabs.setindex(page, true); }, 1);

}  // namespace
