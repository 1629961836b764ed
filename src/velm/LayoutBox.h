#pragma once
#include "velm/Box.h"

// Arranges its children one behind the other, once before the next picture and whatever has changed.
class LayoutBox : public Box {
public:
    void refresh() { callLater(&LayoutBox::changeItems); }
    double space() const { return space_; }
    void space(double gap) {
        space_ = gap;
        refresh();
    }
    // Across the direction: "none" leaves the children where they are.
    const std::string& align() const { return align_; }
    void align(std::string_view align) {
        align_ = align;
        refresh();
    }

    virtual void changeItems() {}

protected:
    std::vector<UIBase3D*> items() const;
    // The size of the box follows its children.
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
