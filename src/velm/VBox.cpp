#include "velm/VBox.h"

void VBox::arrange() const {
    auto all = items();
    double widest = 0, y = 0;
    for (const UIBase3D* item : all) widest = std::max(widest, item->measureWidth());
    for (UIBase3D* item : all) {
        item->y(y);
        y += item->measureHeight() + space();
        double rest = widest - item->measureWidth();
        if (align() == "left") item->x(0);
        else if (align() == "center") item->x(rest / 2);
        else if (align() == "right") item->x(rest);
    }
}

// Whoever asks wants to know how high it will be with the children that it has now.
double VBox::measureHeight() const {
    arrange();
    double lowest = 0;
    for (const UIBase3D* item : items()) lowest = std::max(lowest, item->y() + item->measureHeight() * item->scaleY());
    return lowest;
}
