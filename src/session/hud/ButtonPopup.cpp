/*
 * Opens a view in the top box and closes it on stage clicks that hit neither the view nor its
 * button.
 */
#include "session/hud/ButtonPopup.h"

#include "velm/DialogManager.h"
#include "velm/UIMouseMgr.h"

namespace {

bool isIn(const Node3D* node, const Node3D& whole) {
    while (node && node != &whole) node = node->parent();
    return node;
}

}  // namespace

ButtonPopup::ButtonPopup(UIBase3D& button, std::shared_ptr<UIBase3D> view) : button_(button), view_(std::move(view)) {
    UIMouseMgr::stage.add(UIEvent::click, then(&ButtonPopup::touched));
}

void ButtonPopup::toggle() {
    if (isOpen()) close();
    else DialogManager::current().getTopBox().addChild(view_);
}

void ButtonPopup::touched(const UIMouseEvent& touch) {
    // Taps on the button are left to toggle(), which would reopen a view that was closed here
    // first.
    if (!isIn(touch.hit, button_) && !isIn(touch.hit, *view_)) close();
}
