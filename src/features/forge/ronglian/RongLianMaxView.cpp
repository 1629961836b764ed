#include "ronglianluUI.h"
#include "screens/widgets/TabPane.h"

namespace {

// The window of the smelting furnace, with a page for smelting and one for the shop.
struct RongLianMaxView : ronglianluUI {
    TabPane& tabs = add<TabPane>();

    RongLianMaxView() {
        tabs.setPosition(24, 108);
        tabs.additem(smeltingButton, "RongLianView");
        tabs.additem(shopButton, "RongLianShop");
    }
    void opened() override { tabs.setindex(0, true); }
};

const Registered<RongLianMaxView> ronglian("ronglian");

}  // namespace
