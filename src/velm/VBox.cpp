#include "velm/VBox.h"

void VBox::arrange() const {
    auto all = items();
    double columnWidth = 0, y = 0;
    for (const UIBase3D* item : all) columnWidth = std::max(columnWidth, item->measureWidth());
    for (UIBase3D* item : all) {
        item->y(y);
        y += item->measureHeight() + space();
        double freeWidth = columnWidth - item->measureWidth();
        if (align() == "left") item->x(0);
        else if (align() == "center") item->x(freeWidth / 2);
        else if (align() == "right") item->x(freeWidth);
    }
}

// Arranges the children at once instead of before the next frame, so that the height includes those that were just
// added.
double VBox::measureHeight() const {
    arrange();
    double lowest = 0;
    for (const UIBase3D* item : items()) lowest = std::max(lowest, item->y() + item->measureHeight() * item->scaleY());
    return lowest;
}
