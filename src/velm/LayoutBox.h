#pragma once
#include "velm/Box.h"

// The base class of HBox and VBox, which arrange their children in a row. The children are arranged once before the
// next frame is drawn, however many of them have changed.
class LayoutBox : public Box {
public:
    void refresh() { callLater(&LayoutBox::changeItems); }
    // The gap between two children.
    double space() const { return space_; }
    void space(double gap) {
        space_ = gap;
        refresh();
    }
    // How the children are aligned across the direction of the row. With "none" that coordinate isn't changed.
    const std::string& align() const { return align_; }
    void align(std::string_view align) {
        align_ = align;
        refresh();
    }

    // Arranges the children.
    virtual void changeItems() {}

protected:
    std::vector<UIBase3D*> items() const;
    // The size of the box depends on its children, so the box tells its parent that the size may have changed.
    void childrenChanged() override {
        refresh();
        resized();
    }
    void childResized() override {
        refresh();
        resized();
    }

private:
    double space_ = 0;
    std::string align_ = "none";
};
