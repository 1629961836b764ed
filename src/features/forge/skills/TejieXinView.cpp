#include "features/forge/skills/events.h"
#include "features/forge/skills/TejieControl.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "screens/widgets/TabPane.h"
#include "tejie_xinUI.h"

namespace {

constexpr int refineTab = 1;

bool hasRing() { return !session<TejieControl>().ownRings().empty(); }

// The window of the special rings. The tab for refining them appears when the player has got the first ring.
struct TejieXinView : tejie_xinUI {
    TabPane& tabs = add<TabPane>();

    TejieXinView() {
        tabs.setPosition(24, 108);
        tabs.additem(levelButton, "TejieView");
        tabs.additem(refineButton, "TejieRefine");
        follow(*this, hasRing).tell([this](bool on) { refineButton.visible(on); });
    }
    void show() override {
        bool isAllowed =
            index != refineTab || OpenRule::allows("tejie", refineTab);  // a link can lead to the second tab
        if (isAllowed) tejie_xinUI::show();
    }
    void opened() override {
        SendEvent(Events::TEJIE_INFO);
        tabs.setindex(index, true);
    }
};

const OpenRule needsRing("tejie", refineTab, [] {
    constexpr int32_t levelEightNeeded = 215230;
    if (!hasRing()) alertLanguage(levelEightNeeded);
    return hasRing();
});
const Registered<TejieXinView> tejie("tejie");

}  // namespace
