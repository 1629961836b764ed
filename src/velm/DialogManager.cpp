#include "velm/DialogManager.h"

#include "base/lists.h"
#include "velm/Asker.h"
#include "velm/covers.h"
#include "velm/Dialog.h"
#include "velm/Image.h"
#include "velm/Offering.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/UIMouseMgr.h"

#include <map>

namespace {

std::vector<DialogManager*> managers;
// What was tapped to show a window. None for a panel: it has a key.
std::map<std::weak_ptr<Node3D>, std::weak_ptr<Node3D>, std::owner_less<>> openers;

// A window that closes may close or show others, and some stay until they have been answered.
void closeIn(Node3D& sheet, const char* type = "") {
    auto all = sheet.children();
    for (const auto& child : all)
        if (auto* dialog = dynamic_cast<Dialog*>(child.get()); dialog && dialog->parent() == &sheet)
            dialog->close(type);
}

void closeAbove(const std::shared_ptr<Node3D>& shade) {
    auto all = shade->parent()->children();
    for (auto child = std::ranges::find(all, shade); child != all.end(); ++child)
        if (auto* window = dynamic_cast<Dialog*>(child->get())) window->close("beside");
}

// Where something of this size stands when the room around it grows or shrinks.
double movedTo(double at, double size, double before, double now) {
    double room = before - size;
    return std::round(std::abs(room) < 1 ? at + (now - before) / 2 : at * (now - size) / room);
}

// What takes no finger and notes at the edges aren't windows, and the chat stands beside what is played.
bool isInMiddle(const Dialog& window) {
    if (!window.mouseChildren) return false;
    return window.popupCenter() || std::abs(window.x() * 2 + window.width() - StageObj::stageWidth()) < 4;
}

// One that is there already may be opened for something else. A tip would hide it.
void begin(Dialog& window) {
    Taps::appeared(window);
    if (isInMiddle(window)) UIMouseMgr::stage.send(UIEvent::hideTip);
    if (window.scene()) View::startAll(window);
    if (!Asker::isIn(window)) openers[window.self()] = Asker::current;
    window.isOffered = Offering::all && (window.isOffered || !window.isPopup());  // what he has opened stays his
}

std::vector<Dialog*> windowsIn(const Box& sheet) {
    std::vector<Dialog*> windows;
    for (const auto& child : sheet.children())
        if (auto* window = dynamic_cast<Dialog*>(child.get()); window && isInMiddle(*window)) windows.push_back(window);
    return windows;
}

// It reaches down to the buttons above the orb.
bool isLarge(const Dialog& window) { return window.height() >= 330; }

}  // namespace

DialogManager::DialogManager()
    : veil_(make<Image>("1")),
      shade_(make<Image>("1")),
      seenWidth_(StageObj::stageWidth()),
      seenHeight_(StageObj::stageHeight()) {
    managers.push_back(this);
    for (Image* dark : {veil_.get(), shade_.get()}) {
        dark->setSize(5000, 5000);
        dark->color(0);
    }
    shade_->alpha(.5);
    shade_->addEventListener(UIEvent::mouseDown, then([this](const UIMouseEvent& event) {
                                 if (UIMouseMgr::isTap(event.touchPointID)) {
                                     closeAbove(shade_);
                                     UIMouseMgr::dragBelow(event);
                                 }
                             }));
}

DialogManager::~DialogManager() { std::erase(managers, this); }

DialogManager& DialogManager::current() {
    if (managers.empty()) throw std::logic_error("no DialogManager: the interface isn't there yet");
    return *managers.back();
}

void DialogManager::place(Dialog& dialog) {
    double x = std::trunc((StageObj::stageWidth() - dialog.width()) / 2);
    double y = std::trunc((StageObj::stageHeight() - dialog.height()) / 2);
    if (dialog.name == "suishen") dialog.setPosition(275, y + 3);  // the shop beside the open bag
    else if (dialog.popupCenter()) dialog.setPosition(x, y);
}

void DialogManager::show(Dialog& dialog, bool closeOther) {
    std::shared_ptr<Node3D> kept = dialog.self();
    begin(dialog);
    if (closeOther) {  // the new window takes their place
        closeIn(box_, "other");
        closeIn(raised_, "other");
    }
    dialog.closing = false;
    Tween::stop(dialog);
    dialog.alpha(1);
    dialog.scale(1);
    place(dialog);
    // A popup may stay until it has been answered, and what it leads to has to be in reach.
    bool isRaised = Asker::isIn(popups_);
    if (isRaised) popups_.setChildIndex(raised_, popups_.numChildren());
    (isRaised ? raised_ : box_).addChild(kept);
    shadeLower();
    veil();
}

// What lies on a window would melt into it: all have the same stone. A large one also quiets the main screen, of which
// parts look out around it. Windows that stand side by side are used together, and stay as they are. What lies on a
// popup shades that alone: the rest is veiled already.
void DialogManager::shadeLower() {
    shade_->removeSelf();
    if (auto raised = windowsIn(raised_); !raised.empty()) return raised_.addAt(shade_, 0);
    std::vector<Dialog*> windows = windowsIn(box_);
    if (windows.empty()) return;
    size_t lowest = windows.size() - 1;
    while (lowest > 0 && !covers(areaOf(*windows.back()), areaOf(*windows[lowest - 1]))) --lowest;
    if (lowest > 0 || isLarge(*windows[0])) box_.addAt(shade_, box_.getChildIndex(*windows[lowest]));
}

void DialogManager::popup(Dialog& dialog, double alpha) {
    veil_->alpha(alpha);
    begin(dialog);
    popups_.addChild(dialog.self());
    veil();
    place(dialog);
}

void DialogManager::close(Dialog& dialog) {
    dialog.closing = false;
    if (auto opener = openers.extract(dialog.self())) Asker::leave(dialog, opener.mapped());
    std::shared_ptr<Node3D> kept = dialog.removeSelf();
    shadeLower();
    sendEvent(UIEvent::DialogClose, dialog.name);
    veil();
}

// As long as there is a popup.
void DialogManager::veil() {
    showMask(any(popups_.children(), [](const auto& child) { return dynamic_cast<Dialog*>(child.get()); }));
}

// And the tip that lies over them. Windows may ask before they close: such a question stays.
void DialogManager::closeAll() {
    UIMouseMgr::stage.send(UIEvent::hideTip);
    for (Box* sheet : {&popups_, &raised_, &box_}) closeIn(*sheet);
}

// Under all popups; but a window that one of them has led to takes no taps either while another popup lies on it.
void DialogManager::showMask(bool on) {
    popups_.removeChild(*veil_);
    if (!on) return;
    int above = raised_.numChildren() ? popups_.getChildIndex(raised_) + 1 : 0;
    popups_.addAt(veil_, above < popups_.numChildren() ? above : 0);
}

void DialogManager::updateLayout() {
    double width = std::exchange(seenWidth_, StageObj::stageWidth());
    double height = std::exchange(seenHeight_, StageObj::stageHeight());
    if (width == seenWidth_ && height == seenHeight_) return;
    for (const Box* sheet : {&box_, &raised_, &popups_})
        for (const auto& child : sheet->children())
            if (auto* dialog = dynamic_cast<Dialog*>(child.get()))
                dialog->setPosition(movedTo(dialog->x(), dialog->width(), width, seenWidth_),
                                    movedTo(dialog->y(), dialog->height(), height, seenHeight_));
}
