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
// The component that the player has tapped to open a window, by that window. Panels that UIopenManager opens aren't in
// here: for them the panel itself is the Asker.
std::map<std::weak_ptr<Node3D>, std::weak_ptr<Node3D>, std::owner_less<>> openers;

// Closes all windows of a layer. Closing one may also close or open others, so this walks over a copy of the children.
void closeIn(Node3D& layer, const char* type = "") {
    auto all = layer.children();
    for (const auto& child : all) {
        auto* dialog = dynamic_cast<Dialog*>(child.get());
        bool isStillShown = dialog && dialog->parent() == &layer;
        if (isStillShown) dialog->close(type);
    }
}

// Closes the windows that lie above the shade.
void closeAbove(const std::shared_ptr<Node3D>& shade) {
    auto all = shade->parent()->children();  // a copy, because closing a window removes it
    for (auto child = std::ranges::find(all, shade); child != all.end(); ++child)
        if (auto* window = dynamic_cast<Dialog*>(child->get())) window->close("beside");
}

// The new coordinate of a window when the canvas changes its size: the free space on both sides of the window keeps its
// proportion. A window that fills the canvas stays in the middle.
double movedTo(double coordinate, double windowSize, double oldCanvas, double newCanvas) {
    double oldFree = oldCanvas - windowSize, newFree = newCanvas - windowSize;
    bool fillsCanvas = std::abs(oldFree) < 1;
    if (fillsCanvas) return std::round(coordinate + (newCanvas - oldCanvas) / 2);
    return std::round(coordinate * newFree / oldFree);
}

// Whether this is an ordinary window in the middle of the canvas. Dialogs that take no touches, messages at the edge
// and the chat are not: the player goes on playing while they are shown.
bool isInMiddle(const Dialog& window) {
    bool takesTouches = window.mouseChildren;
    if (!takesTouches) return false;
    double middle = window.x() + window.width() / 2;
    bool standsInMiddle = std::abs(middle - StageObj::stageWidth() / 2) < 2;
    return window.popupCenter() || standsInMiddle;
}

// Does what show() and popup() have in common. The window may be open already, and is then opened again for another
// purpose.
void prepareToShow(Dialog& window) {
    Taps::appeared(window);
    if (isInMiddle(window)) UIMouseMgr::stage.send(UIEvent::hideTip);  // a tip would cover the window
    bool isShown = window.scene() != nullptr;
    if (isShown) View::startAll(window);  // otherwise View::setScene() calls it
    bool isOpenedFromItself = Asker::isIn(window);
    if (!isOpenedFromItself) openers[window.self()] = Asker::current;
    // A window that the player has opened himself doesn't become an offered one.
    bool isOpenedByPlayer = window.isPopup() && !window.isOffered;
    window.isOffered = Offering::all && !isOpenedByPlayer;
}

// The ordinary windows of a layer (see isInMiddle), the topmost last.
std::vector<Dialog*> windowsIn(const Box& layer) {
    std::vector<Dialog*> windows;
    for (const auto& child : layer.children()) {
        auto* window = dynamic_cast<Dialog*>(child.get());
        if (window && isInMiddle(*window)) windows.push_back(window);
    }
    return windows;
}

// Makes a window fully visible. Its closing animation may still run, and would fade it out.
void stopClosing(Dialog& window) {
    window.closing = false;
    Tween::stop(window);
    window.alpha(1);
    window.scale(1);
}

// A large window covers most of the main screen, down to the lowest row of buttons.
bool isLarge(const Dialog& window) { return window.height() >= 330; }

}  // namespace

DialogManager::DialogManager()
    : veil_(make<Image>("1")),
      shade_(make<Image>("1")),
      seenWidth_(StageObj::stageWidth()),
      seenHeight_(StageObj::stageHeight()) {
    constexpr double largerThanAnyCanvas = 5000;
    managers.push_back(this);
    for (Image* dark : {veil_.get(), shade_.get()}) {
        dark->setSize(largerThanAnyCanvas, largerThanAnyCanvas);
        dark->color(0);
    }
    shade_->alpha(.5);
    shade_->addEventListener(UIEvent::mouseDown, then(&DialogManager::shadePressed));
}

// The player presses beside a window: the window closes, and the same finger can already drag what lay below it.
void DialogManager::shadePressed(const UIMouseEvent& event) {
    if (!UIMouseMgr::isTap(event.touchPointID)) return;
    closeAbove(shade_);
    UIMouseMgr::dragBelow(event);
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

// Shows an ordinary window above the others, or in place of them with `closeOther`.
void DialogManager::show(Dialog& dialog, bool closeOther) {
    std::shared_ptr<Node3D> keptAlive = dialog.self();  // closing the others may release the last reference to it
    prepareToShow(dialog);
    if (closeOther) {
        closeIn(box_, "other");
        closeIn(raised_, "other");
    }
    stopClosing(dialog);
    place(dialog);
    layerForNewWindow().addChild(keptAlive);
    shadeLower();
    updateVeil();
}

// A popup may stay open until the player answers it. A window that is opened from the popup has to lie above it, or the
// player couldn't touch that window.
Box& DialogManager::layerForNewWindow() {
    bool isOpenedFromPopup = Asker::isIn(popups_);
    if (!isOpenedFromPopup) return box_;
    popups_.setChildIndex(raised_, popups_.numChildren());  // to the top
    return raised_;
}

// Puts the shade right below the window in use. It separates this window from a window below it, which has the same
// stone background, and a large window from the main screen around it. Windows that stand side by side are used
// together, so the shade lies below all of them.
void DialogManager::shadeLower() {
    shade_->removeSelf();
    bool hasRaised = !windowsIn(raised_).empty();
    if (hasRaised) return raised_.addAt(shade_, 0);  // the layers below are darkened by the popup's veil already
    std::vector<Dialog*> windows = windowsIn(box_);
    if (windows.empty()) return;
    Rectangle topmost = areaOf(*windows.back());
    size_t lowestInUse = windows.size() - 1;
    while (lowestInUse > 0 && !covers(topmost, areaOf(*windows[lowestInUse - 1]))) --lowestInUse;
    bool coversAnother = lowestInUse > 0;
    if (coversAnother || isLarge(*windows[0])) box_.addAt(shade_, box_.getChildIndex(*windows[lowestInUse]));
}

// Shows a window above all others, which are darkened and take no touches.
void DialogManager::popup(Dialog& dialog, double alpha) {
    veil_->alpha(alpha);
    prepareToShow(dialog);
    popups_.addChild(dialog.self());
    updateVeil();
    place(dialog);
}

void DialogManager::close(Dialog& dialog) {
    dialog.closing = false;
    if (auto opener = openers.extract(dialog.self())) Asker::leave(dialog, opener.mapped());
    std::shared_ptr<Node3D> keptAlive = dialog.removeSelf();
    shadeLower();
    sendEvent(UIEvent::DialogClose, dialog.name);
    updateVeil();
}

// Shows the veil as long as a popup is open.
void DialogManager::updateVeil() {
    showMask(any(popups_.children(), [](const auto& child) { return dynamic_cast<Dialog*>(child.get()); }));
}

// Closes all windows and hides the tip. A window may ask the player before it closes: then the window and its question
// stay open.
void DialogManager::closeAll() {
    UIMouseMgr::stage.send(UIEvent::hideTip);
    for (Box* layer : {&popups_, &raised_, &box_}) closeIn(*layer);
}

// The veil lies below all popups. When a popup lies above windows that were opened from another popup, the veil lies
// right above those windows, so that they can't be touched either.
void DialogManager::showMask(bool on) {
    popups_.removeChild(*veil_);
    if (!on) return;
    int aboveRaised = raised_.numChildren() ? popups_.getChildIndex(raised_) + 1 : 0;
    bool hasPopupAbove = aboveRaised < popups_.numChildren();
    popups_.addAt(veil_, hasPopupAbove ? aboveRaised : 0);
}

void DialogManager::updateLayout() {
    double oldWidth = seenWidth_, oldHeight = seenHeight_;
    seenWidth_ = StageObj::stageWidth();
    seenHeight_ = StageObj::stageHeight();
    bool hasNewSize = seenWidth_ != oldWidth || seenHeight_ != oldHeight;
    if (!hasNewSize) return;
    for (const Box* layer : {&box_, &raised_, &popups_})
        for (const auto& child : layer->children()) {
            auto* dialog = dynamic_cast<Dialog*>(child.get());
            if (!dialog) continue;
            double x = movedTo(dialog->x(), dialog->width(), oldWidth, seenWidth_);
            double y = movedTo(dialog->y(), dialog->height(), oldHeight, seenHeight_);
            dialog->setPosition(x, y);
        }
}
