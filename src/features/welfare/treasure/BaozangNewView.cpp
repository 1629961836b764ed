#include "baozhangUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "world/notices/events.h"

namespace {

// The window of the treasure hunt (寻宝). Its tabs are the draws, the exchange of points, the records, the warehouse
// and the secret treasure.
struct BaozangNewView : baozhangUI {
    TabPane& tabs = add<TabPane>(then([this](int) {
        if (arrow) arrow->removeFromParent();
        tabs.getSelectComponent()->dataSource(Value());
    }));
    std::shared_ptr<NewbieView> arrow;  // points to the tab of the warehouse after the player's first draw

    BaozangNewView() {
        tabs.setPosition(20, 104);
        tabs.additem(drawTabButton, "BaoZangView");
        tabs.additem(exchangeTabButton, "BaoDuiHuanView");
        tabs.additem(recordsTabButton, "BaozangJiluView");
        tabs.additem(warehouseTabButton, "BaoZangcangku");
        tabs.additem(secretTabButton, "BaoZangMiBaoView");
        addEvent(Events::baozangnewbie, [this] {  // a new player has drawn for the first time
            arrow = make<NewbieView>();
            arrow->showDis(warehouseTabButton, NewbieView::Above);
        });
        // The red dots of the tabs.
        followTishi(drawTabButton, drawTabButton.width() - 26, 2, [] { return BaozangGan::tokens() > 0; });
        followTishi(exchangeTabButton, exchangeTabButton.width() - 26, 2, BaozangGan::isduiHuanBoo);
        followTishi(warehouseTabButton, warehouseTabButton.width() - 26, 2, BaozangGan::isCangBoo);
        followTishi(secretTabButton, secretTabButton.width() - 26, 2, MibaoMangeMain::isBooGan);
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
const OfferMember selectTab(
    "setShowIndex", [](BaozangNewView& view, int page) { view.tabs.setindex(page, true); }, 1);

}  // namespace
