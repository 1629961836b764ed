#pragma once
#include "velm/LayoutBox.h"

// Arranges its children in a row from left to right, in the order of their x coordinates. `align` is "top", "middle",
// "bottom" or "none".
class HBox : public LayoutBox {
public:
    void changeItems() override;

    // With `autoWidth` the width of the box becomes the length of the row.
    bool autoWidth() const { return autoWidth_; }
    void autoWidth(bool on) {
        autoWidth_ = on;
        refresh();
    }

private:
    bool autoWidth_ = false;
};
