#include "velm/ScrollBar.h"

#include "base/clock.h"
#include "config/Config.h"
#include "velm/anew.h"
#include "velm/Clip.h"
#include "velm/Properties.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double wheelStep = 10;
// A fling goes on after the finger was lifted. Its speed is given in units of the canvas per frame.
constexpr double fastestFling = 50, slowestFling = 0.5;
constexpr double friction = 0.92;      // the speed is multiplied by it in each frame
constexpr double fastestTappable = 2;  // a press on a list that moves faster only stops it, and isn't a tap
constexpr double longestTap = 10;      // a finger that moves farther scrolls, and doesn't tap

}  // namespace

static const Properties<ScrollBar> scrollBarProperties{
    {"skin", &ScrollBar::skin, &ScrollBar::skin}, {"value", &ScrollBar::value, &ScrollBar::value},
    {"min", &ScrollBar::min, &ScrollBar::min},    {"max", &ScrollBar::max, &ScrollBar::max},
    {"thumbPercent", &ScrollBar::thumbPercent},   {"isSlider", &ScrollBar::isSlider},
};

void ScrollBar::value(double value) {
    if (isShownAnew) return;
    stop();
    change(value);
}

void ScrollBar::change(double value) {
    if (value == value_) return;
    settle(value);
    if (!isSlider) return;
    sendEvent(UIEvent::change);
    change_(value_);
}

// Stores the value within the bounds, without calling anyone.
void ScrollBar::settle(double value) {
    value_ = std::max(std::min(std::round(value), max_), min_);
    bool isAtEnd = value_ == max_;
    if (auto endClip = end_.lock()) static_cast<Clip&>(*endClip).index(isAtEnd ? 1 : 0);
}

void ScrollBar::setScroll(double min, double max, double value) {
    value_ = -1;  // so that change() sends an event even if the value stays the same
    min_ = min;
    max_ = std::max(min, max);
    change(std::clamp(value, min_, max_));
}

void ScrollBar::setTishiClip(Clip& clip) { end_ = clip.self(); }

void ScrollBar::target(UIBase3D& target) {
    if (Config::mouseWheelEnable) listen(target, UIEvent::mouseWheel, &ScrollBar::wheel);
    if (Config::touchScrollEnable) listen(target, UIEvent::mouseDown, &ScrollBar::press);
}

void ScrollBar::wheel(const UIMouseEvent& event) {
    bool isTilted = event.delta == 0;  // a wheel that is pressed sideways
    if (!isTilted) value(value_ - std::copysign(wheelStep, event.delta));
}

// The finger's coordinate in the scroll direction, in units of the canvas.
double ScrollBar::along(const DevicePoint& place) const { return (vertical_ ? place.y : place.x) / StageObj::scaleX; }

// A finger was put on the list: stops a fling, and begins to drag, unless another finger drags already.
void ScrollBar::press(const UIMouseEvent& event) {
    clearTimer(&ScrollBar::fling);
    bool isDraggedByOther = finger_ >= 0 && finger_ != event.touchPointID && UIMouseMgr::isDown(finger_);
    if (isDraggedByOther) return;
    finger_ = event.touchPointID;
    bool onlyStopsFling = std::abs(speed_) > fastestTappable;
    if (onlyStopsFling) UIMouseMgr::cancelClick(finger_);
    last_ = began_ = along(event.place);
    speed_ = 0;
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&ScrollBar::release));
    doFrameLoop(1, &ScrollBar::drag);
}

// Keeps the finger from sending a click if it has scrolled. `place` is where the finger is now. It is checked in each
// frame and when the finger is lifted, because a quick swipe may be over within one frame.
void ScrollBar::cancelTapIfScrolled(double place) const {
    bool canScroll = max_ > min_, hasMoved = std::abs(place - began_) > longestTap;
    if (canScroll && hasMoved) UIMouseMgr::cancelClick(finger_);
}

// Moves the content with the finger, by whole units. The fraction that is left is added in the next frame.
void ScrollBar::drag() {
    double place = along(UIMouseMgr::place(finger_)), moved = std::trunc(place - last_);
    cancelTapIfScrolled(place);
    if (moved == 0) return;
    last_ += moved;
    speed_ = moved;
    speedFrame_ = CacheTimer::frame;
    change(value_ - moved);
}

// The finger that drags the list was lifted.
void ScrollBar::release(const UIMouseEvent& event) {
    if (event.touchPointID != finger_) return;
    clearTimer(&ScrollBar::drag);
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&ScrollBar::release));
    cancelTapIfScrolled(along(event.place));
    finger_ = -1;
    startFling(along(event.place) - last_);
}

// The fling starts with the finger's last speed. In the frame in which it is lifted the finger often hasn't moved any
// more: then the speed of the last frames counts. A finger that has rested longer than that doesn't fling. `moved` is
// how far the finger has moved in this frame.
void ScrollBar::startFling(double moved) {
    constexpr int longestRest = 2;  // frames
    bool hasRested = CacheTimer::frame - speedFrame_ > longestRest;
    if (std::abs(moved) >= 1) speed_ = moved;
    else if (hasRested) speed_ = 0;
    speed_ = std::clamp(speed_, -fastestFling, fastestFling);
    doFrameLoop(1, &ScrollBar::fling);
}

// Moves the content on, ever more slowly, until it hardly moves or has reached its end.
void ScrollBar::fling() {
    speed_ *= friction;
    double before = value_;
    if (std::abs(speed_) >= slowestFling) change(value_ - speed_);
    if (value_ == before) stop();
}

void ScrollBar::stop() {
    speed_ = 0;
    clearTimer(&ScrollBar::fling);
}
