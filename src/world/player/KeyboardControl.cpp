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

yuan_shuziUI& adduiFlag(UIBase3D& ui, const std::string& text, UIPoint at) {
    auto& badge = ui.add<yuan_shuziUI>();
    badge.setPosition(at.x - badge.width() / 2, at.y - badge.height() / 2);
    badge.mouseEnabled = badge.mouseChildren = false;
    badge.lab_num.text(text);
    constexpr double beside = 6;
    badge.di.width(std::max(badge.width(), badge.lab_num.textWidth() + 2 * beside));
    badge.di.x((badge.width() - badge.di.width()) / 2);
    return badge;
}
const OfferAs flags("ScriptViewUtil.adduiFlag", [](UIBase3D* ui, std::string text, double x, double y) {
    if (ui && MobileConfig::resize) adduiFlag(*ui, text, {x, y});
});

}  // namespace

KeyboardControl::KeyboardControl() {
    App::addStageEvent(Input::KeyDown, then(&KeyboardControl::keyDown));
    App::addStageEvent(Input::KeyUp, then(&KeyboardControl::keyUp));
    App::addStageEvent(Input::Deactivate, then([this] { held_.clear(); }));  // nobody will tell when they are let go
    doFrameLoop(1, [this] { CheakMoveDir(); });
}

int KeyboardControl::direction() const {
    int x = held_.contains(left) ? 0 : held_.contains(right) ? 2 : 1;
    int y = held_.contains(down) ? 2 : held_.contains(up) ? 0 : 1;
    constexpr int directions[3][3] = {{8, 1, 2}, {7, 0, 3}, {6, 5, 4}};
    return directions[y][x];
}

bool KeyboardControl::CheakMoveDir() {
    int held = direction();
    if (!held || avatar().isMoving()) return false;
    avatar().moveBydir(held);
    return true;
}

// The first key ends whatever way he was on.
void KeyboardControl::keyDown(const Input& input) {
    bool wasHeld = direction();
    held_.insert(input.key);
    if (input.key == Key::Escape || input.key == Key::Back) showIf(true, App::getBottom(), *App::dialog);
    if (input.key == Key::Escape) return App::dialog->closeAll();
    if (!wasHeld && direction() && avatar().isMoving()) avatar().cancelAllPath();
}

void KeyboardControl::keyUp(const Input& input) {
    if (!held_.erase(input.key)) return;
    auto shortcut = shortcuts_.find(input.key);
    auto ui = shortcut == shortcuts_.end() ? nullptr : std::dynamic_pointer_cast<UIBase3D>(shortcut->second.ui.lock());
    if (!ui || !ui->scene() || avatar().stopAction) return;  // nobody acts while others talk
    std::string panel = shortcut->second.panel;
    // The tip of what lies in a panel goes with that.
    bool isOverPanel = !panel.empty() && any(shortcuts_, [](const auto& entry) {
        Dialog* other = UIopenManager::getDiaog(entry.second.panel);
        return other && other->isPopup() && (Hooks::isTipShown() || UIMouseMgr::isInReach(*other));
    });
    if (Callback instead = shortcut->second.instead; instead.alive()) instead();
    else if (isOverPanel) UIopenManager::Open({panel});
    else UIMouseMgr::tap(*ui);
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
