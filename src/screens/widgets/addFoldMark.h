#pragma once
#include "velm/Clip.h"

// Adds an arrow to a button that shows or hides a list below it. `isOpen` means that the list is visible.
inline void addFoldMark(UIBase3D& button, bool isOpen) {
    constexpr double side = 20, margin = 10;
    auto& mark = button.add<Clip>("png.comp.clip_zhankai", 1, 2);
    mark.mouseEnabled = false;
    mark.index(isOpen);
    mark.setPosition(margin, (button.height() - side) / 2);
}
