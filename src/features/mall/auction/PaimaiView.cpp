#include "features/mall/auction/messages.h"
#include "paimaihangUI.h"
#include "screens/panels/ItemTag.h"
#include "screens/widgets/TabPane.h"

namespace {

// The auction house: what others sell, what the player could sell, and what he does sell.
struct PaimaiView : paimaihangUI {
    TabPane& tab = add<TabPane>(then(&PaimaiView::selected));

    PaimaiView() {
        tab.setPosition(24, 106);
        tab.additem(but_goumai, "PaimaibuyView");
        tab.additem(but_chushou, "NewPaimaiChuShouView");
        tab.additem(btn_hj, "NewPaimaihangHuoJiaView");
    }
    void opened() override { tab.setindex(index, true); }
    // A tip sends the item along that is to be sold, and the chat the name of what is wanted.
    void selected(int) {
        auto* item = std::any_cast<ItemTag>(&tag);
        auto* name = std::any_cast<std::string>(&tag);
        tab.getSelectComponent()->dataSource(item && item->pro ? Value(item->pro->id) : name ? Value(*name) : Value());
        tag.reset();
    }
};

const Registered<PaimaiView> paimaihang("paimaihang");

}  // namespace
