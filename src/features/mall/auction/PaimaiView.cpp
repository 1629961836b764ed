#include "features/mall/auction/messages.h"
#include "paimaihangUI.h"
#include "screens/panels/ItemTag.h"
#include "screens/widgets/TabPane.h"

namespace {

// The auction house (拍卖行). Its three tabs are for buying, for selling, and for the player's own offers.
struct PaimaiView : paimaihangUI {
    TabPane& tab = add<TabPane>(then(&PaimaiView::selected));

    PaimaiView() {
        tab.setPosition(24, 106);
        tab.additem(buyTabButton, "PaimaibuyView");
        tab.additem(sellTabButton, "NewPaimaiChuShouView");
        tab.additem(shelfTabButton, "NewPaimaihangHuoJiaView");
    }
    void opened() override { tab.setindex(index, true); }
    // The window can be opened for an item that the player wants to sell, or for the name of an item that he wants to
    // buy. Then the page gets the item's slot or the name.
    void selected(int) {
        auto* item = std::any_cast<ItemTag>(&tag);
        auto* name = std::any_cast<std::string>(&tag);
        Value wanted;
        if (name) wanted = Value(*name);
        if (item && item->pro) wanted = Value(item->pro->id);
        tab.getSelectComponent()->dataSource(wanted);
        tag.reset();
    }
};

const Registered<PaimaiView> paimaihang("paimaihang");

}  // namespace
