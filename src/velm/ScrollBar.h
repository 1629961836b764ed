#pragma once
#include "velm/UIBase3D.h"

class Clip;
struct DevicePoint;

// The scroll position of a list or panel. The player scrolls by dragging and flinging the list itself. The bar isn't
// drawn.
class ScrollBar : public UIBase3D {
public:
    explicit ScrollBar(std::string_view direction = "vertical") : vertical_(direction == "vertical") {}

    // The scroll position, in units of the canvas. Setting it stops a fling. While an open window is refreshed (see
    // isShownAnew), setting it has no effect.
    double value() const { return value_; }
    void value(double value);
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

    // Sets the component that the player drags to scroll.
    void target(UIBase3D& target);
    // The callback takes the new value.
    void changeHandler(Callback handler) { change_ = std::move(handler); }
    // Sets a clip that shows whether there is more to scroll: its second frame appears when the end is reached.
    void setTishiClip(Clip& clip);

    const std::string& skin() const { return skin_; }
    void skin(std::string_view skin) { skin_ = skin; }
    double thumbPercent = 1;  // the visible fraction of the content
    bool isSlider = true;     // if false, changes of the value are neither sent as events nor given to changeHandler

private:
    void change(double value);
    void settle(double value);
    void stop();
    void press(const UIMouseEvent& event);
    void release(const UIMouseEvent& event);
    void wheel(const UIMouseEvent& event);
    double along(const DevicePoint& place) const;
    void cancelTapIfScrolled(double place) const;
    void startFling(double moved);
    void drag();
    void fling();

    Callback change_;
    std::weak_ptr<Node3D> end_;
    std::string skin_;
    double value_ = 0, min_ = 0, max_ = 0;
    double last_ = 0, began_ = 0;  // the finger's coordinates in the last frame and at the press
    double speed_ = 0;             // how far the content moves per frame, in units of the canvas
    int speedFrame_ = 0;           // the frame in which speed_ was measured
    int finger_ = -1;              // the finger that drags; -1: none
    bool vertical_;
};
