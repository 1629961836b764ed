#include "screens/widgets/TabPane.h"
#include "yichuUI.h"

namespace {

// The window of the wardrobe (衣橱). Four of its tabs use the same view: for outfits, mounts, wings and footprints.
struct YiChuView : yichuUI {
    TabPane& tabs = add<TabPane>();

    YiChuView() {
        tabs.setPosition(20, 114);
        tabs.additem(outfitsButton, "Yichu_ShizhuangView");
        tabs.additem(titlesButton, "JueseChengHaoView");
        tabs.additem(skillsButton, "Yichu_HejiView");
        tabs.additem(mountsButton, "Yichu_ShizhuangView");
        tabs.additem(wingsButton, "Yichu_ShizhuangView");
        tabs.additem(footprintsButton, "Yichu_ShizhuangView");
    }
    void opened() override { tabs.setindex(index, true); }
};

const Registered<YiChuView> yichu("yichu");

}  // namespace
