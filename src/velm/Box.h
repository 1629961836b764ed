#pragma once
#include "velm/UIBase3D.h"

// A container. It has the size that it was given, or the one of what is in it.
class Box : public UIBase3D {
public:
    double width() const override { return width_.value_or(measureWidth()); }
    double height() const override { return height_.value_or(measureHeight()); }
    void width(double value) override {
        width_ = value;
        resized();
    }
    void height(double value) override {
        height_ = value;
        resized();
    }

    // Dialogs close, all else is taken off.
    void removeAllChild() override;

protected:
    std::optional<double> width_, height_;
};
