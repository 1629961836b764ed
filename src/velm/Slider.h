#pragma once
#include "velm/Image.h"

// Lets the player choose a number by dragging a thumb along a track.
class Slider : public UIBase3D {
public:
    explicit Slider(std::string_view direction = "vertical");
    void receive(const UIMouseEvent& event) override;

    double value() const { return value_; }
    void value(double value);
    // Setting a bound moves the value into the bounds without calling the changeHandler. setSlider() calls it.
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
    // The value is rounded to a multiple of `tick`; 0: it isn't rounded.
    double tick() const { return tick_; }
    void tick(double step) {
        tick_ = step;
        settle(value_);
    }
    void setSlider(double min, double max, double value);
    const char* direction() const { return vertical_ ? "vertical" : "horizontal"; }
    void direction(std::string_view direction) {
        vertical_ = direction == "vertical";
        placeThumb();
    }
    // The callback takes the new value after each change.
    void changeHandler(Callback handler) { change_ = std::move(handler); }

    // The picture of the track. The picture of the thumb has the same name with "$bar" appended.
    const std::string& skin() const { return track_.skin(); }
    void skin(std::string_view skin);
    double width() const override { return track_.width(); }
    double height() const override { return track_.height(); }
    void width(double value) override {
        track_.width(value);
        placeThumb();
    }
    void height(double value) override {
        track_.height(value);
        placeThumb();
    }

private:
    void settle(double value);
    void placeThumb();
    void drag();
    void release(const UIMouseEvent& event);

    Image& track_ = add<Image>();
    Image& thumb_ = add<Image>();
    Callback change_;
    double min_ = 0, max_ = 100, tick_ = 1, value_ = 0;
    int finger_ = 0;
    bool vertical_;
};
