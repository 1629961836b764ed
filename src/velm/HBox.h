#pragma once
#include "velm/LayoutBox.h"

// Lines its children up from left to right, in the order in which they stand; align is "top", "middle" or "bottom".
class HBox : public LayoutBox {
public:
    void changeItems() override;

    // Its width becomes the length of the row.
    bool autoWidth() const { return autoWidth_; }
    void autoWidth(bool on) {
        autoWidth_ = on;
        refresh();
    }

private:
    bool autoWidth_ = false;
};
