#include "features/forge/skills/events.h"
#include "features/forge/skills/TejieControl.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "screens/widgets/TabPane.h"
#include "tejie_xinUI.h"

namespace {

constexpr int refining = 1;

bool canRefineAny() { return !session<TejieControl>().tejieArr().empty(); }

struct TejieXinView : tejie_xinUI {
    TabPane& tab = add<TabPane>();

    TejieXinView() {
        tab.setPosition(24, 108);
        tab.additem(but_1, "TejieView");
        tab.additem(btn_tjsj3, "TejieRefine");
        follow(*this, canRefineAny).tell([this](bool on) { btn_tjsj3.visible(on); });
    }
    void show() override {
        if (index == refining && !OpenRule::allows("tejie", refining)) return;  // a link may name the tab
        tejie_xinUI::show();
    }
    void opened() override {
        SendEvent(Events::TEJIE_INFO);
        tab.setindex(index, true);
    }
};

const OpenRule awake("tejie", refining, [] {
    if (!canRefineAny()) alertLanguage(215230);
    return canRefineAny();
});
const Registered<TejieXinView> tejie("tejie");

}  // namespace
