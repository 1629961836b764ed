// The functions with which scripts add components to others, remove them, and show windows.
#include "engine/text/TextField.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/DragManager.h"
#include "velm/Group.h"
#include "velm/Panel.h"
#include "velm/scripts/CompiledObject.h"
#include "velm/scripts/scripted.h"
#include "velm/UI3D.h"
#include "velm/UIMouseMgr.h"
#include "velm/ViewStack.h"

namespace {

// Called before a script removes a component from its parent. If the game has created the component, such as the
// picture of a button, the game's code still refers to it. So the parent keeps it alive. Windows are owned elsewhere.
void keepForParent(const std::shared_ptr<Node3D>& child) {
    bool isByScript = CompiledObject::addedByScripts.contains(child), isWindow = dynamic_cast<Dialog*>(child.get());
    if (child->parent() && !isByScript && !isWindow) Extension::of(*child->parent()).functions.insert(child);
}
// Prepares a component that a script adds to a parent, and returns it. Throws for null, and for a component that would
// contain itself.
std::shared_ptr<Node3D> added(Node3D* child) {
    if (!child) throw ScriptError("there is nothing to add");
    auto node = child->self();
    keepForParent(node);
    if (!node->parent()) CompiledObject::addedByScripts.insert(node);
    CompiledObject::of(node)->wasShown = true;
    return node;
}
std::shared_ptr<Node3D> added(const Node3D& into, Node3D* child) {
    for (const Node3D* node = &into; node; node = node->parent())
        if (node == child) throw ScriptError("nothing stands in itself");
    return added(child);
}
std::shared_ptr<UIBase3D> addedPart(const Node3D& into, UIBase3D* part) {
    return std::static_pointer_cast<UIBase3D>(added(into, part));
}
const auto addChild = [](Node3D& node, Node3D* child) {
    node.addChild(added(node, child));
    return child;
};
const auto addChildAt = [](Node3D& node, Node3D* child, int index) {
    node.addChildAt(added(node, child), index);
    return child;
};
// Returns the removed component, which the script can add elsewhere, or null.
const auto removeChild = [](Node3D& node, Node3D* child) -> ScriptValue {
    if (!child) return nullptr;
    keepForParent(child->self());
    auto removed = node.removeChild(*child);
    if (!removed) return nullptr;
    if (Extension::isByScript(*removed)) return scripted(*removed);
    auto wrapped = CompiledObject::of(removed);
    wrapped->held = removed;
    return wrapped;
};
const auto removeSelf = [](Node3D& node) {
    keepForParent(node.self());
    node.removeSelf();
};
Node3D& contentOf(Node3D& node) {
    auto* panel = dynamic_cast<Panel*>(&node);
    return panel ? panel->content() : node;
}
const auto removeChildAt = [](Node3D& node, int index) { return removeChild(node, contentOf(node).getChildAt(index)); };
const auto removeAllChild = [](Node3D& node) {
    if (auto* windows = dynamic_cast<DialogManager*>(&node)) return windows->closeAll();
    for (const auto& child : contentOf(node).children()) keepForParent(child);
    node.removeAllChild();
};

UIPoint placeBy(const Matrix3D& matrix, UIPoint at) {
    Vector3D place = matrix * Vector3D{static_cast<float>(at.x), static_cast<float>(at.y), 0, 1};
    return {place[0], place[1]};
}
const auto contains = [](Node3D& node, const Node3D* child) { return child && node.contains(*child); };

// Shows a window by dialogManager.show(window), or by popup(window). A script's window class may do that in its own
// show() method: the guard keeps the game from calling this method again.
template <bool asPopup> constexpr auto showBy = [](DialogManager&, Dialog* window, std::optional<bool> closeOther,
                                                   std::optional<double> alpha) {
    added(window);
    Extension::Running running(Extension::of(*window), asPopup ? "popup" : "show");
    if (asPopup) return window->popup(alpha.value_or(.4));
    window->closeOther = closeOther.value_or(false);
    window->show();
};
const OfferAs drags(
    "DragManager.doDrag",
    [](UIBase3D* initiator, Node3D* picture, std::any data) {
        if (initiator) DragManager::doDrag(UIMouseMgr::last, *initiator, picture ? added(picture) : nullptr, data);
    },
    nullptr, nullptr);

const OfferAs ontoAll(
    "App.addChild", [](Node3D* child, bool atBottom) { App::addChild(added(UI3D::main(), child), atBottom); }, false);
const OfferMember placing[] = {
    {"addChild", addChild},
    {"addClildObj", addChild},
    {"add", addChild},
    {"add3D", addChild},
    {"addChildAt", addChildAt},
    {"addAt", addChildAt, 0},
    {"add3dAt", addChildAt, 0},
    {"removeChild", removeChild},
    {"remove", removeChild},
    {"removeChildAt", removeChildAt},
    {"removeAllChild", removeAllChild},
    {"dispose", removeAllChild},
    {"removeSelf", removeSelf},
    {"removeFromLayer", removeSelf},
    {"contains", contains},
    {"isHaveChild", contains},
    {"globalToLocal", [](Node3D& node, UIPoint at) { return placeBy(node.inv(), at); }},
    {"localToGlobal", [](Node3D& node, UIPoint at) { return placeBy(node.worldMatrix(), at); }},
    {"show", showBy<false>},
    {"popup", showBy<true>},
    {"removeBoxAll",
     [](DialogManager& windows) {
         if (Node3D* box = windows.getChildAt(0)) box->removeAllChild();
     }},
    {"addItem",
     [](Group& group, UIBase3D* item, bool autoLayOut) { return group.addItem(addedPart(group, item), autoLayOut); },
     true},
    {"addItem", [](ViewStack& pages, UIBase3D* page) { pages.addItem(addedPart(pages, page)); }},
    {"appendImg", [](TextField& text, Node3D* picture, double width) { text.appendImg(added(text, picture), width); }},
    {"addImgWithID",
     [](TextField& text, Node3D* picture, std::string id) { text.addImgWithID(added(text, picture), id); }},
};

}  // namespace
