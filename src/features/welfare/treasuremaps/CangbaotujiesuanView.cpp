/*
 * Shows the items won from a treasure chest. Whoever opens the window leaves them in `tag`, and
 * show() fills the slots from there before the dialog appears; scripts take the same path.
 */
#include "cangbaotu_jiesuanUI.h"
#include "gamedata/ItemCount.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

// The window with the items from a chest, which are in `tag`. Without them it doesn't open.
class CangbaotujiesuanView : public cangbaotu_jiesuanUI {
public:
    CangbaotujiesuanView() {
        rewards_.targetObj(0, width());
        click(okButton, [this] { close("ok"); });
    }
    void show() override {
        // The cast gives null when `tag` is empty or holds another type, even a similar vector. An
        // empty list still opens the window.
        auto* won = std::any_cast<std::vector<ItemCount>>(&tag);
        if (!won) return;
        setAwaditem(rewards_, *won);
        Dialog::show();
    }

private:
    BaseBoxpanel& rewards_ =
        addOver<BaseBoxpanel>(rewardSlotImage, 3, 1, SlotLook{.offx = 3, .skin = rewardSlotImage.skin()});
};

const Registered<CangbaotujiesuanView> chestRewards("CangbaotuAward", BesideTheWorld);

// For scripts.
struct Award {
    int32_t itemId, itemNum;
};
const OfferMember showRewards("setAwardArr", [](CangbaotujiesuanView& view, std::vector<Award> won) {
    // Converted because show() accepts exactly a vector of ItemCount.
    std::vector<ItemCount> items;
    for (auto [itemId, itemNum] : won) items.push_back({itemId, itemNum});
    view.tag = items;
    view.show();
});

}  // namespace
