#include "velm/ScrollBar.h"

#include "base/clock.h"
#include "config/Config.h"
#include "velm/anew.h"
#include "velm/Clip.h"
#include "velm/Properties.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double wheelStep = 10;
constexpr double fastest = 50, slowing = 0.92, slowest = 0.5;  // of a fling, in units a frame
constexpr double tappable = 2;                                 // what moves no faster can be tapped
constexpr double scrollTap = 10;                               // a finger that goes farther doesn't tap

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

void ScrollBar::settle(double value) {
    value_ = std::max(std::min(std::round(value), max_), min_);
    if (auto end = end_.lock()) static_cast<Clip&>(*end).index(value_ == max_);
}

void ScrollBar::setScroll(double min, double max, double value) {
    value_ = -1;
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
    if (event.delta) value(value_ - std::copysign(wheelStep, event.delta));  // none: it was tilted
}

// In units of the canvas, as its content is.
double ScrollBar::along(const DevicePoint& place) const { return (vertical_ ? place.y : place.x) / StageObj::scaleX; }

void ScrollBar::press(const UIMouseEvent& event) {
    clearTimer(&ScrollBar::fling);
    if (finger_ >= 0 && finger_ != event.touchPointID && UIMouseMgr::isDown(finger_)) return;  // the first one scrolls
    finger_ = event.touchPointID;
    if (std::abs(speed_) > tappable) UIMouseMgr::cancelClick(finger_);  // it only holds what flew past
    last_ = began_ = along(event.place);
    speed_ = 0;
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&ScrollBar::release));
    doFrameLoop(1, &ScrollBar::drag);
}

// Who scrolls doesn't tap. A quick finger comes and goes within a frame.
void ScrollBar::cancelTap(double place) const {
    if (max_ > min_ && std::abs(place - began_) > scrollTap) UIMouseMgr::cancelClick(finger_);
}

// The content follows the finger, in whole units: what is left over counts the next time.
void ScrollBar::drag() {
    double place = along(UIMouseMgr::place(finger_)), moved = std::trunc(place - last_);
    cancelTap(place);
    if (moved == 0) return;
    last_ += moved;
    speed_ = moved;
    speedFrame_ = CacheTimer::frame;
    change(value_ - moved);
}

void ScrollBar::release(const UIMouseEvent& event) {
    if (event.touchPointID != finger_) return;
    clearTimer(&ScrollBar::drag);
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&ScrollBar::release));
    cancelTap(along(event.place));
    finger_ = -1;
    double moved = along(event.place) - last_;
    // A finger is often lifted where it was a frame ago: then that frame's movement goes on.
    if (std::abs(moved) >= 1) speed_ = moved;
    else if (CacheTimer::frame - speedFrame_ > 2) speed_ = 0;
    speed_ = std::clamp(speed_, -fastest, fastest);
    doFrameLoop(1, &ScrollBar::fling);
}

void ScrollBar::fling() {
    speed_ *= slowing;
    double before = value_;
    if (std::abs(speed_) >= slowest) change(value_ - speed_);
    if (value_ == before) stop();
}

void ScrollBar::stop() {
    speed_ = 0;
    clearTimer(&ScrollBar::fling);
}
