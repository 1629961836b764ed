// How scripts put parts on the screen, and take them away.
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

// What the game has built into a part it uses on, as a button does its picture: it lives as long as that part. Windows
// come and go.
void leave(const std::shared_ptr<Node3D>& child) {
    if (child->parent() && !CompiledObject::addedByScripts.contains(child) && !dynamic_cast<Dialog*>(child.get()))
        Extension::of(*child->parent()).functions.insert(child);
}
std::shared_ptr<Node3D> added(Node3D* child) {
    if (!child) throw ScriptError("there is nothing to add");
    auto node = child->self();
    leave(node);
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
// Who takes it out may show it elsewhere.
const auto removeChild = [](Node3D& node, Node3D* child) -> ScriptValue {
    if (!child) return nullptr;
    leave(child->self());
    auto removed = node.removeChild(*child);
    if (!removed) return nullptr;
    if (Extension::isByScript(*removed)) return scripted(*removed);
    auto wrapped = CompiledObject::of(removed);
    wrapped->held = removed;
    return wrapped;
};
const auto removeSelf = [](Node3D& node) {
    leave(node.self());
    node.removeSelf();
};
Node3D& contentOf(Node3D& node) {
    auto* panel = dynamic_cast<Panel*>(&node);
    return panel ? panel->content() : node;
}
const auto removeChildAt = [](Node3D& node, int index) { return removeChild(node, contentOf(node).getChildAt(index)); };
const auto removeAllChild = [](Node3D& node) {
    if (auto* windows = dynamic_cast<DialogManager*>(&node)) return windows->closeAll();
    for (const auto& child : contentOf(node).children()) leave(child);
    node.removeAllChild();
};

UIPoint placeBy(const Matrix3D& matrix, UIPoint at) {
    Vector3D place = matrix * Vector3D{static_cast<float>(at.x), static_cast<float>(at.y), 0, 1};
    return {place[0], place[1]};
}
const auto contains = [](Node3D& node, const Node3D* child) { return child && node.contains(*child); };

// Windows by the manager that shows them: a script that does so in its own show() isn't called again by it.
template <bool above> constexpr auto showBy = [](DialogManager&, Dialog* window, std::optional<bool> closeOther,
                                                 std::optional<double> alpha) {
    added(window);
    Extension::Running running(Extension::of(*window), above ? "popup" : "show");
    if (above) return window->popup(alpha.value_or(.4));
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
