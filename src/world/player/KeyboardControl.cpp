#include "world/player/KeyboardControl.h"

#include "base/lists.h"
#include "config/MobileConfig.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/UIMouseMgr.h"
#include "world/player/Player.h"
#include "yuan_shuziUI.h"

namespace {

constexpr Key left{'A'}, right{'D'}, up{'W'}, down{'S'};

const Steering keys([] { return session<KeyboardControl>().CheakMoveDir(); });

// Shows a key's name on a small badge at this point of a component.
yuan_shuziUI& adduiFlag(UIBase3D& ui, const std::string& text, UIPoint at) {
    constexpr double margin = 6;
    auto& badge = ui.add<yuan_shuziUI>();
    badge.setPosition(at.x - badge.width() / 2, at.y - badge.height() / 2);
    badge.mouseEnabled = badge.mouseChildren = false;
    badge.keyLabel.text(text);
    badge.backgroundImage.width(std::max(badge.width(), badge.keyLabel.textWidth() + 2 * margin));
    badge.backgroundImage.x((badge.width() - badge.backgroundImage.width()) / 2);
    return badge;
}
const OfferAs flags("ScriptViewUtil.adduiFlag", [](UIBase3D* ui, std::string text, double x, double y) {
    if (ui && MobileConfig::resize) adduiFlag(*ui, text, {x, y});
});

}  // namespace

KeyboardControl::KeyboardControl() {
    App::addStageEvent(Input::KeyDown, then(&KeyboardControl::keyDown));
    App::addStageEvent(Input::KeyUp, then(&KeyboardControl::keyUp));
    // While another window is active, the game isn't told when keys are released.
    App::addStageEvent(Input::Deactivate, then([this] { held_.clear(); }));
    doFrameLoop(1, [this] { CheakMoveDir(); });
}

int KeyboardControl::direction() const {
    int column = 1, row = 1;  // the middle: neither left nor right, neither up nor down
    if (held_.contains(right)) column = 2;
    if (held_.contains(left)) column = 0;
    if (held_.contains(up)) row = 0;
    if (held_.contains(down)) row = 2;
    constexpr int directions[3][3] = {{8, 1, 2}, {7, 0, 3}, {6, 5, 4}};
    return directions[row][column];
}

bool KeyboardControl::CheakMoveDir() {
    int held = direction();
    if (!held || avatar().isMoving()) return false;
    avatar().moveBydir(held);
    return true;
}

// Stores the pressed key. Escape closes all windows, and the first direction key ends the walk that a tap has begun.
void KeyboardControl::keyDown(const Input& input) {
    bool hadDirection = direction() != 0;
    held_.insert(input.key);
    // The developer's command "vis" has hidden the interface. These keys show it again.
    if (input.key == Key::Escape || input.key == Key::Back) showIf(true, App::getBottom(), *App::dialog);
    if (input.key == Key::Escape) return App::dialog->closeAll();
    if (!hadDirection && direction() && avatar().isMoving()) avatar().cancelAllPath();
}

// Carries out the shortcut of the released key, if the button to which it belongs is on the screen. Usually that is a
// tap on the button. A script can have passed a function that is called instead. While an open panel covers the button,
// the button's own panel is opened without a tap.
void KeyboardControl::keyUp(const Input& input) {
    bool wasPressedHere = held_.erase(input.key);  // false if another window was active then
    if (!wasPressedHere) return;
    auto found = shortcuts_.find(input.key);
    if (found == shortcuts_.end()) return;
    const Shortcut& shortcut = found->second;
    auto ui = std::dynamic_pointer_cast<UIBase3D>(shortcut.ui.lock());
    bool isStoryShown = avatar().stopAction;
    if (!ui || !ui->scene() || isStoryShown) return;
    std::string panel = shortcut.panel;
    if (Callback instead = shortcut.instead; instead.alive()) instead();
    else if (!panel.empty() && isPanelWithKeyOpen()) UIopenManager::Open({panel});
    else UIMouseMgr::tap(*ui);
}

// Whether a panel that has a shortcut is open and nothing but the tip of an item covers it. Such a panel hides the
// buttons of the other panels.
bool KeyboardControl::isPanelWithKeyOpen() const {
    return any(shortcuts_, [](const auto& entry) {
        Dialog* panel = UIopenManager::getDiaog(entry.second.panel);
        return panel && panel->isPopup() && (Hooks::isTipShown() || UIMouseMgr::isInReach(*panel));
    });
}

void KeyboardControl::addUiClickEvent(UIBase3D& ui, Key key, const std::string& label, UIPoint at, Callback instead) {
    if (!MobileConfig::resize) return;
    Shortcut& shortcut = shortcuts_[key];
    if (auto older = shortcut.label.lock()) older->removeSelf();
    shortcut = {ui.self(), adduiFlag(ui, label, at).self(), std::move(instead), ""};
}

void KeyboardControl::addPanelKey(UIBase3D& button, Key key, const std::string& panel) {
    addUiClickEvent(button, key, std::string(1, static_cast<char>(key)));
    shortcuts_[key].panel = panel;
}
