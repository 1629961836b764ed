#include "features/forge/skills/events.h"
#include "features/forge/skills/TejieControl.h"
#include "gamedata/events.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "session/hud/events.h"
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
        redrawOn(Events::upmezhukong_redpoint, &TejieXinView::refresh);
        redrawOn(Events::eqdata_update, &TejieXinView::refresh);
    }
    void show() override {
        tejie_xinUI::show();
        SendEvent(Events::TEJIE_INFO);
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
