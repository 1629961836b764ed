#pragma once
#include "velm/UIBase3D.h"

// Places the visible parts side by side, so that their common centre is at the x coordinate `middle`.
inline void lineUp(double middle, double gap, std::initializer_list<UIBase3D*> parts) {
    double wholeWidth = -gap;
    for (const UIBase3D* part : parts)
        if (part->visible()) wholeWidth += part->width() + gap;
    double x = std::round(middle - wholeWidth / 2);
    for (UIBase3D* part : parts) {
        if (!part->visible()) continue;
        part->x(x);
        x += part->width() + gap;
    }
}
