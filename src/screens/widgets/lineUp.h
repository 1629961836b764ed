#pragma once
#include "velm/UIBase3D.h"

// Those that are shown stand side by side, around this middle.
inline void lineUp(double middle, double gap, std::initializer_list<UIBase3D*> parts) {
    double all = -gap;
    for (const UIBase3D* part : parts)
        if (part->visible()) all += part->width() + gap;
    double x = std::round(middle - all / 2);
    for (UIBase3D* part : parts)
        if (part->visible()) {
            part->x(x);
            x += part->width() + gap;
        }
}
