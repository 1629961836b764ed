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

// For scripts.
struct Won {
    int32_t itemId = 0, itemNum = 0;
};
const OfferMember setAwardArr("setAwardArr", [](CangbaotujiesuanView& window, const std::vector<Won>& all) {
    std::vector<ItemCount> won;
    for (const Won& one : all) won.push_back({one.itemId, one.itemNum});
    window.tag = won;
    window.show();
});

}  // namespace
