#pragma once
#include "velm/UIBase3D.h"

class Clip;
struct DevicePoint;

// How far something is scrolled. Dragging or flinging its target scrolls; the bar itself isn't seen.
class ScrollBar : public UIBase3D {
public:
    explicit ScrollBar(std::string_view direction = "vertical") : vertical_(direction == "vertical") {}

    double value() const { return value_; }
    void value(double value);  // ends a fling
    double min() const { return min_; }
    double max() const { return max_; }
    void min(double value) {
        min_ = value;
        settle(value_);
    }
    void max(double value) {
        max_ = value;
        settle(value_);
    }
    void setScroll(double min, double max, double value);
    bool vertical() const { return vertical_; }

    // What is dragged.
    void target(UIBase3D& target);
    // Hears the value.
    void changeHandler(Callback handler) { change_ = std::move(handler); }
    // Its second frame says that the end is reached.
    void setTishiClip(Clip& clip);

    const std::string& skin() const { return skin_; }
    void skin(std::string_view skin) { skin_ = skin; }
    double thumbPercent = 1;  // the share of the content that is seen
    bool isSlider = true;     // else nobody hears of changes

private:
    void change(double value);
    void settle(double value);
    void stop();
    void press(const UIMouseEvent& event);
    void release(const UIMouseEvent& event);
    void wheel(const UIMouseEvent& event);
    double along(const DevicePoint& place) const;
    void cancelTap(double place) const;
    void drag();
    void fling();

    Callback change_;
    std::weak_ptr<Node3D> end_;
    std::string skin_;
    double value_ = 0, min_ = 0, max_ = 0;
    double last_ = 0, began_ = 0;  // places of the finger
    double speed_ = 0;             // of the last frame
    int finger_ = -1, speedFrame_ = 0;
    bool vertical_;
};
