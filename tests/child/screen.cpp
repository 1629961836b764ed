/*
 * Walks the tree of interface components, so that a test can see and tap what a player could.
 * look() records the visible components by their addresses, and changes() compares two such
 * pictures. nameOf() turns a component into a path, which isCross() also relies on. touchable()
 * gathers what reacts to a tap, and inReach() narrows that down to what can be hit now. The walks
 * for pictures, texts and taps stop at an invisible component, so nothing below it counts.
 */
#include "child/screen.h"

#include "engine/sprites/Image3D.h"
#include "engine/text/TextField.h"
#include "screens/alerts/Toasts.h"
#include "session/hud/menuButtons.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/TextInput.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "velm/UIClipText.h"
#include "velm/UIMouseMgr.h"
#include "velm/ViewBuilder.h"

#include <pugixml.hpp>

namespace {

// Combines values into one number, which changes if any of them does.
template <class... T> size_t mix(const T&... values) {
    // The multiplication makes the order count: two values give hash(a) * 1000003 + hash(b), so
    // swapped coordinates give another number. Overflow just wraps around, because size_t is
    // unsigned.
    size_t hash = 0;
    ((hash = hash * 1000003 + std::hash<T>()(values)), ...);
    return hash;
}

// A number that changes when the component looks different.
size_t lookOf(const Node3D& node) {
    size_t look = mix(node.x(), node.y(), node.scaleX(), node.scaleY());
    if (auto* part = dynamic_cast<const UIBase3D*>(&node)) look = mix(look, part->alpha(), part->gray());
    if (auto* label = dynamic_cast<const UILabel*>(&node)) look = mix(look, label->text());
    if (auto* image = dynamic_cast<const Image3D*>(&node))
        look = mix(look, image->key(), image->width(), image->height(),
                   image->defuv ? image->defuv->offsetU + 7 * image->defuv->offsetV : 0);
    return look;
}

// Adds all visible components. `passes` is true inside of short messages, which disappear by themselves.
void lookAt(const Node3D& node, Picture& picture, bool passes = false) {
    if (!node.visible()) return;
    picture[&node] = {lookOf(node), passes};
    // Set only after the component itself is recorded: the container of the messages doesn't count
    // as passing, but everything below it does.
    passes |= dynamic_cast<const Toasts*>(&node) != nullptr;
    for (const auto& child : node.children()) lookAt(*child, picture, passes);
}

// Adds the names of all parts of a layout.
void collectParts(const pugi::xml_node& element, std::vector<std::string>& names) {
    if (auto var = element.attribute("var")) names.emplace_back(var.value());
    for (const pugi::xml_node& child : element.children()) collectParts(child, names);
}

// The name of a component in the layout of its window. Empty if it has none.
std::string partName(const Node3D& node) {
    static std::map<std::string, std::vector<std::string>> names;
    // The search starts at the parent, so a view inside of another one is looked up in the outer
    // layout and not in its own.
    const Node3D* ancestor = node.parent();
    while (ancestor && !dynamic_cast<const View*>(ancestor)) ancestor = ancestor->parent();
    auto* window = static_cast<const View*>(ancestor);
    if (!window || window->layout().empty()) return "";
    // Each layout is read once. If it isn't found, its empty list stays in the map, and it isn't
    // looked for again.
    auto [known, isNew] = names.try_emplace(window->layout());
    if (auto layout = isNew ? Layouts::of(window->layout()) : nullptr) collectParts(*layout, known->second);
    for (const std::string& name : known->second)
        if (window->getComp(name) == &node) return name;
    return "";
}

// Whether a tap on the component can have an effect.
bool listens(const UIBase3D& part) {
    return part.hasClickHandler() || part.hasEventListener(UIEvent::click) ||
           part.hasEventListener(UIEvent::mouseDown) || part.hasEventListener(UIEvent::mouseUp) ||
           dynamic_cast<const UIButton*>(&part) || dynamic_cast<const TextInput*>(&part);
}

void collect(const Node3D& node, Parts& parts) {
    if (!node.visible()) return;
    auto* part = dynamic_cast<const UIBase3D*>(&node);
    // The list shares ownership, so a part stays valid even if a tap removes it from the tree.
    if (part && part->mouseEnabled && part->uirect && listens(*part))
        parts.push_back(std::dynamic_pointer_cast<UIBase3D>(const_cast<UIBase3D*>(part)->self()));
    // Without mouseChildren the component itself can still be listed, but nothing inside of it.
    if (node.mouseChildren)
        for (const auto& child : node.children()) collect(*child, parts);
}

// Adds the open windows. Windows that a popup has opened lie in a box of their own among the popups.
void collectWindows(const Node3D& sheet, std::vector<Dialog*>& windows) {
    constexpr const char* clock = "kuafu_shengyu";  // the remaining time of a battle, which stays beside the map
    for (const auto& child : sheet.children())
        if (auto* dialog = dynamic_cast<Dialog*>(child.get())) {
            // Windows above the screen wait until they are shown.
            bool isSeen = dialog->visible() && dialog->y() + dialog->height() > 0;
            // For example, a window of height 500 at y = -600 ends at -100 and is left out, but at
            // y = -100 it ends at 400 and counts.
            if (isSeen && dialog->layout() != clock) windows.push_back(dialog);
        } else if (dynamic_cast<const Box*>(child.get())) {
            collectWindows(*child, windows);
        }
}

}  // namespace

Picture look() {
    Picture picture;
    // Starting one level above main() includes the layers beside it.
    lookAt(*UI3D::main().parent(), picture);
    return picture;
}

std::set<const Node3D*> changes(const Picture& before, const Picture& after) {
    std::set<const Node3D*> changed;
    for (const auto& [node, seen] : after)
        if (auto was = before.find(node); was == before.end() || was->second.look != seen.look) changed.insert(node);
    // A short message counts when it appears, but not when it disappears. Components that are gone
    // may no longer exist, so use these pointers only as addresses.
    for (const auto& [node, seen] : before)
        if (!seen.passes && !after.contains(node)) changed.insert(node);
    return changed;
}

std::string textsOn(const Node3D& from) {
    std::string texts;
    if (!from.visible()) return texts;
    if (auto* label = dynamic_cast<const UILabel*>(&from)) texts = label->nativeText.text() + "\n";
    if (auto* digits = dynamic_cast<const UIClipText*>(&from)) texts = digits->text() + "\n";
    for (const auto& child : from.children()) texts += textsOn(*child);
    return texts;
}

bool names(const std::string& texts, int64_t amount) {
    constexpr int64_t tenThousand = 10'000;
    auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    // The division drops the remainder: 50000 is searched as "50000" and "5万", and 25000 as
    // "25000" and "2万".
    for (std::string number : {std::to_string(amount), std::to_string(amount / tenThousand) + "万"})
        for (size_t at = texts.find(number); at != texts.npos; at = texts.find(number, at + 1)) {
            size_t end = at + number.size();
            // Digits on either side mean that it is part of a longer number: 50000 isn't found in
            // "150000". The search then goes on one character later.
            if (!(at && isDigit(texts[at - 1])) && !(end < texts.size() && isDigit(texts[end]))) return true;
        }
    return false;
}

std::string nameOf(const Node3D& node) {
    std::string name = partName(node);
    if (name.empty()) name = node.name;
    auto* view = dynamic_cast<const View*>(&node);
    auto* button = dynamic_cast<const UIButton*>(&node);
    // The layout of a view takes precedence over the names found before. Label and skin of a
    // button are only used if there is no other name.
    if (view && !view->layout().empty()) name = view->layout();
    if (name.empty() && button) name = button->label().empty() ? button->skin() : button->label();
    const Node3D* above = node.parent();
    if (!above || dynamic_cast<const Dialog*>(&node)) return name;
    std::string path = nameOf(*above);
    // A component without a name adds nothing: a button "btn_zb" in a nameless box of the window
    // "juese" becomes "juese/btn_zb".
    return name.empty() ? path : path.empty() ? name : path + "/" + name;
}

bool isInReach(const UIBase3D& part) {
    DevicePoint place = UIMouseMgr::middleOf(part);
    bool isOnScreen = place.x >= 0 && place.y >= 0 && place.x <= StageObj::screenResolutionX &&
                      place.y <= StageObj::screenResolutionY;
    return isOnScreen && UIMouseMgr::isInReach(part);
}

bool isCross(const UIBase3D& part) {
    auto* button = dynamic_cast<const UIButton*>(&part);
    std::string name = nameOf(part);
    // This is the whole path, so "guanbi" may also come from an ancestor, whereas "close" must be
    // at its end.
    return name.ends_with("close") || name.find("guanbi") != name.npos ||
           (button && button->skin().find("guanbi") != std::string::npos);
}

Parts touchable(const Node3D& from) {
    Parts parts;
    collect(from, parts);
    return parts;
}

Parts inReach(const Node3D& from) {
    Parts parts = touchable(from);
    std::erase_if(parts, [](const auto& part) { return !isInReach(*part); });
    return parts;
}

std::vector<Dialog*> windows() {
    std::vector<Dialog*> windows;
    collectWindows(DialogManager::current(), windows);
    return windows;
}

std::string openRow(const MenuButton& button, const std::function<bool(const std::string& path)>& isShown,
                    const std::function<void(const std::string& path)>& tap) {
    // Indexed by button.row, so the order must match the values in MenuButton. Main has no entry
    // here and is excluded below.
    constexpr const char* rows[] = {"btn_zb", "but_chengzhang", "btn_shejiao"};  // the buttons that open a row
    std::string path = std::string("zhukong/") + button.name;
    // The same button also closes the menu, so it is tapped only while the menu is hidden. This
    // comes first, because the row's button lies in the menu.
    if (!isShown("zhukong/mob_btn")) tap("zhukong/btn_zhukongyou");
    if (button.row != MenuButton::Main && !isShown(path)) tap(std::string("zhukong/mob_btn/") + rows[button.row]);
    return path;
}
