#include "ronglianluUI.h"
#include "screens/widgets/TabPane.h"

namespace {

struct RongLianMaxView : ronglianluUI {
    TabPane& tabs = add<TabPane>();

    RongLianMaxView() {
        tabs.setPosition(24, 108);
        tabs.additem(but_rl, "RongLianView");
        tabs.additem(but_sc, "RongLianShop");
    }
    void opened() override { tabs.setindex(0, true); }
};

const Registered<RongLianMaxView> ronglian("ronglian");

}  // namespace
