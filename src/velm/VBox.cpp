#include "velm/VBox.h"

// Places the children from top to bottom, and aligns them horizontally within the width of the widest one.
void VBox::arrange() const {
    std::vector<UIBase3D*> column = items();
    double columnWidth = 0;
    for (const UIBase3D* item : column) columnWidth = std::max(columnWidth, item->measureWidth());
    double nextY = 0;
    for (UIBase3D* item : column) {
        item->y(nextY);
        nextY += item->measureHeight() + space();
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
