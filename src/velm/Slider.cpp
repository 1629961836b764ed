#include "velm/Slider.h"

#include "velm/Properties.h"
#include "velm/UIMouseMgr.h"

Slider::Slider(std::string_view direction) : vertical_(direction == "vertical") {}

static const Properties<Slider> sliderProperties{
    {"value", &Slider::value, &Slider::value}, {"min", &Slider::min, &Slider::min},
    {"max", &Slider::max, &Slider::max},       {"tick", &Slider::tick, &Slider::tick},
    {"skin", &Slider::skin, &Slider::skin},    {"direction", &Slider::direction, &Slider::direction},
};

void Slider::value(double value) {
    if (value == value_) return;
    settle(value);
    sendEvent(UIEvent::change);
    change_(value_);
}

void Slider::setSlider(double min, double max, double value) {
    value_ = -1;  // so that value() calls the changeHandler even if the value stays the same
    min_ = min;
    max_ = std::max(max, min);
    this->value(std::clamp(value, min_, max_));
}

// Stores the value, rounded and within the bounds, without calling the changeHandler.
void Slider::settle(double value) {
    if (tick_ > 0) value = std::round(value / tick_) * tick_;
    value_ = std::max(std::min(value, max_), min_);
    placeThumb();
}

void Slider::skin(std::string_view skin) {
    track_.skin(skin);
    thumb_.skin(std::string(skin) + "$bar");
    placeThumb();
}

void Slider::placeThumb() {
    double fraction = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
    double freeWidth = track_.width() - thumb_.width(), freeHeight = track_.height() - thumb_.height();
    if (vertical_) thumb_.setPosition(freeWidth / 2, freeHeight * fraction);
    else thumb_.setPosition(freeWidth * fraction, freeHeight / 2);
}

// A finger on the slider moves the thumb there, and drags it until the finger is lifted.
void Slider::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::mouseDown) {
        finger_ = event.touchPointID;
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&Slider::drag));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Slider::release));
        drag();
    }
    UIBase3D::receive(event);
}

// Sets the value for which the middle of the thumb lies under the finger.
void Slider::drag() {
    UIPoint finger = mouse(finger_);
    double freeLength = vertical_ ? track_.height() - thumb_.height() : track_.width() - thumb_.width();
    double thumbStart = vertical_ ? finger.y - thumb_.height() / 2 : finger.x - thumb_.width() / 2;
    if (freeLength <= 0) return;
    double fraction = std::clamp(thumbStart / freeLength, 0.0, 1.0);
    value(min_ + (max_ - min_) * fraction);
}

void Slider::release(const UIMouseEvent& event) {
    if (event.touchPointID != finger_) return;
    UIMouseMgr::stage.remove(UIEvent::mouseMove, then(&Slider::drag));
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&Slider::release));
}
