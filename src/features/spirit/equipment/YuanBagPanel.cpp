#include "gamedata/DragVO.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "script/Offer.h"

namespace {

// A grid of spirits that scripts use in their own windows.
struct YuanBagPanel : BaseBoxpanel {
    std::vector<Item> pieces;
    Callback tapped;
    bool showsTips = true;

    YuanBagPanel(double width, double height) : BaseBoxpanel(7, 4, SlotLook{.offx = 5, .offy = 4}) {
        setSize(width, height);
    }
    void setData(const std::vector<Item>& items) override {
        pieces = items;
        visible(!items.empty());
        BaseBoxpanel::setData(items);
    }
    // Sets the number of rows and columns. This creates new slots, so their settings are applied again.
    void setRowOrhCor(int row, int col) {
        changelen(std::max(row, 1), std::max(col, 1));
        isShowTips(showsTips);
        setClickhander(tapped);
    }
    // Empties the first slot with a spirit of this kind.
    void cleartIndex(int32_t cid) {
        for (Basebox* slot : getitemArr())
            if (slot->data() && slot->data()->cid == cid) return slot->clear();
    }
};

const OfferAs made("YuanBagPanel.new", [](double width, double height) -> std::shared_ptr<Node3D> {
    return make<YuanBagPanel>(width, height);
});
const OfferMember members[] = {
    {"setShowTip",
     [](YuanBagPanel& panel, bool on) {
         panel.showsTips = on;
         panel.isShowTips(on);
     }},
    {"setClickHan",
     [](YuanBagPanel& panel, Callback tapped) {
         panel.tapped = tapped;
         panel.setClickhander(tapped);
     }},
    {"setRowOrhCor", &YuanBagPanel::setRowOrhCor, 0, 4},
    {"clearSeleSate",
     [](YuanBagPanel& panel) {
         for (Basebox* slot : panel.getitemArr()) slot->itemSelect(false);
     }},
    {"getPanelBase", [](YuanBagPanel& panel) { return panel.getitemArr(); }},
    {"bySourIndexCleartItem", [](YuanBagPanel& panel, int index) { panel.deleteitem(index); }},
    {"getBagDataArr", [](YuanBagPanel& panel) { return panel.pieces; }},
    {"cleartIndex", &YuanBagPanel::cleartIndex},
};

}  // namespace
