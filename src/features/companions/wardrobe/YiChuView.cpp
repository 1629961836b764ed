#include "screens/widgets/TabPane.h"
#include "yichuUI.h"

namespace {

// The window of the wardrobe (衣橱). Four of its tabs use the same view: for outfits, mounts, wings and footprints.
struct YiChuView : yichuUI {
    TabPane& tabs = add<TabPane>();

    YiChuView() {
        tabs.setPosition(20, 114);
        tabs.additem(btn_shizhuang, "Yichu_ShizhuangView");
        tabs.additem(but_chenghao, "JueseChengHaoView");
        tabs.additem(but_heji, "Yichu_HejiView");
        tabs.additem(but_zuoqi, "Yichu_ShizhuangView");
        tabs.additem(but_chibang, "Yichu_ShizhuangView");
        tabs.additem(btn_jiaoyin, "Yichu_ShizhuangView");
    }
    void opened() override { tabs.setindex(index, true); }
};

const Registered<YiChuView> yichu("yichu");

}  // namespace
