#pragma once
#include "velm/Image.h"

// A number between two others, chosen by dragging a thumb along a track.
class Slider : public UIBase3D {
public:
    explicit Slider(std::string_view direction = "vertical");
    void receive(const UIMouseEvent& event) override;

    double value() const { return value_; }
    void value(double value);
    // The bounds move the value into them and tell nobody; setSlider tells.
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
    double tick() const { return tick_; }
    // The value is rounded to a multiple of `step`. With 0 it isn't rounded.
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
    // Hears the value after each change.
    void changeHandler(Callback handler) { change_ = std::move(handler); }

    // The track; the thumb's picture has the same name and "$bar".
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
