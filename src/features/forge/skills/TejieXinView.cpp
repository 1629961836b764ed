#include "features/forge/skills/TejieControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "tejie_xinUI.h"

namespace {

constexpr int rising = 0, refining = 1;

bool canRefineAny() { return !session<TejieControl>().tejieArr().empty(); }

struct TejieXinView : tejie_xinUI {
    TabPane& tab = add<TabPane>(then([this](int index) {
        if (UIBase3D* page = tab.getCom(index)) page->dataSource(index);
    }));

    TejieXinView() {
        tab.setPosition(24, 108);
        tab.additem(but_1, "TejieView");
        tab.additem(btn_tjsj3, "TejieRefine");
        redrawOn("upmezhukong_redpoint", &TejieXinView::refresh);
        redrawOn("eqdata_update", &TejieXinView::refresh);
    }
    void show() override {
        tejie_xinUI::show();
        SendEvent("TEJIE_INFO");
        tab.setindex(index, true);
        refresh();
    }
    void refresh() {
        btn_tjsj3.visible(canRefineAny());
        showTishi(but_1, RedDot::isOn("tejie", rising), but_1.width() - 24);
        showTishi(btn_tjsj3, RedDot::isOn("tejie", refining), btn_tjsj3.width() - 24);
    }
};

const OpenRule awake("tejie", refining, [] {
    if (!canRefineAny()) alertLanguage(215230);
    return canRefineAny();
});
const Registered<TejieXinView> tejie("tejie");

}  // namespace
