#include "cangbaotu_jiesuanUI.h"
#include "gamedata/ItemCount.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

// What a chest has given. Whoever opens it says what that is, and without it there is nothing to show.
class CangbaotujiesuanView : public cangbaotu_jiesuanUI {
public:
    CangbaotujiesuanView() {
        award_.targetObj(0, width());
        click(but_lqjl, [this] { close("ok"); });
    }
    void show() override {
        auto* won = std::any_cast<std::vector<ItemCount>>(&tag);
        if (!won) return;
        setAwaditem(award_, *won);
        Dialog::show();
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 3, 1, SlotLook{.offx = 3, .skin = img_wp1.skin()});
};

const Registered<CangbaotujiesuanView> chest("CangbaotuAward", BesideTheWorld);

struct Award {
    int32_t itemId, itemNum;
};
const OfferMember filled("setAwardArr", [](CangbaotujiesuanView& view, std::vector<Award> won) {
    std::vector<ItemCount> all;
    for (auto [itemId, itemNum] : won) all.push_back({itemId, itemNum});
    view.tag = all;
    view.show();
});

}  // namespace
