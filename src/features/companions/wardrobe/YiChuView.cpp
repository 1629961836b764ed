#include "features/companions/wardrobe/YiChuControl.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "session/hud/events.h"
#include "yichuUI.h"

namespace {

// The wardrobe. Four of its pages show outfits of one kind or another.
struct YiChuView : yichuUI {
    TabPane& tabs = add<TabPane>(then(&YiChuView::showPage));

    YiChuView() {
        tabs.setPosition(20, 114);
        tabs.additem(btn_shizhuang, "Yichu_ShizhuangView");
        tabs.additem(but_chenghao, "JueseChengHaoView");
        tabs.additem(but_heji, "Yichu_HejiView");
        tabs.additem(but_zuoqi, "Yichu_ShizhuangView");
        tabs.additem(but_chibang, "Yichu_ShizhuangView");
        tabs.additem(btn_jiaoyin, "Yichu_ShizhuangView");
        redrawOn(Events::upDateYiChuTishi, &YiChuView::showDots);
    }
    void show() override {
        yichuUI::show();
        tabs.setindex(index, true);
        showDots();
    }
    void showPage(int page) { tabs.getCom(page)->dataSource(page); }
    void showDots() {
        const auto& wardrobe = session<YiChuControl>();
        showTishi(btn_shizhuang, wardrobe.shiZhuangTishi, btn_shizhuang.width() - 24);
        showTishi(but_zuoqi, wardrobe.zuoQiTishi, but_zuoqi.width() - 24);
    }
};

const Registered<YiChuView> yichu(MenuParams::YICHU);

}  // namespace
