/*
 * Builds the root of the interface inside an engine layer, scales it to the screen and passes
 * input on. The accessors for its two containers throw std::logic_error without a live root,
 * whereas resize() and dispose() then leave the tree alone.
 */
#include "velm/UI3D.h"

#include "engine/core/Layer.h"
#include "engine/text/TextField.h"
#include "velm/StageObj.h"
#include "velm/TextInput.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"

namespace {

struct Root : GameObject3D {
    UIBase3D& screens = add<UIBase3D>();
    UIBase3D& framework = add<UIBase3D>();

    Root() { passIndex = 1; }  // drawn with the interface, not with the world
    // Sets the scale that converts units of the canvas to engine units.
    void resize() {
        // With a mobileWidth of 1280 and a startWidth of 640, scaleX is 2, so x = 100 on the
        // canvas lies 200 engine units from the root.
        TextField::textGscale = StageObj::scaleX;
        scaleX(StageObj::mobileWidth / StageObj::startWidth);
        scaleY(StageObj::mobileHeight / StageObj::startHeight);
    }
};
// Weak, so this pointer doesn't keep the tree alive; once the root is deleted, initRoot() builds
// another.
std::weak_ptr<Root> root;

Root& current() {
    auto now = root.lock();
    if (!now) throw std::logic_error("UI3D::initRoot() has not run yet");
    return *now;
}

void updateAnchors(const Node3D& parent) {
    for (const auto& child : parent.children()) {
        // Plain nodes have no layout of their own, but components below them are still reached.
        if (auto* component = dynamic_cast<UIBase3D*>(child.get())) component->updateLayout();
        updateAnchors(*child);
    }
}

}  // namespace

void UI3D::initRoot(Layer& layer, Window& window) {
    TextInput::window = &window;
    // A repeated call only replaces the window.
    if (!root.expired()) return;
    auto newRoot = make<Root>();
    root = newRoot;
    UIMouseMgr::wrapper = newRoot;
    UIMouseMgr::forget();  // the fingers and taps on the previous components
    layer.add(std::shared_ptr<GameObject3D>(newRoot));
    resize();
}

// A text field gets only input that UIMouseMgr hasn't consumed.
bool UI3D::handle(const Input& input) { return UIMouseMgr::handle(input) || TextInput::handle(input); }

void UI3D::dispose() {
    UIMouseMgr::forget();
    if (auto now = root.lock()) {
        // The containers themselves stay, so references to them remain valid.
        now->screens.removeAllChild();
        now->framework.removeAllChild();
    }
}

void UI3D::resize() {
    if (root.expired()) return;
    current().resize();
    updateAnchors(current());
    UILayout::dolayout();
}

UIBase3D& UI3D::wrapperMainui() { return current().screens; }
UIBase3D& UI3D::main() { return current().framework; }
