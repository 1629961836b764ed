#pragma once
#include "velm/UIBase3D.h"

// A container. Its size is the one that was set, or else the size of its children.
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

    // Closes the children that are dialogs, and removes all others.
    void removeAllChild() override;

protected:
    std::optional<double> width_, height_;
};
