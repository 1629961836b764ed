#pragma once
#include "velm/UIBase3D.h"

inline Rectangle areaOf(const UIBase3D& part) { return {part.x(), part.y(), part.width(), part.height()}; }

// Whether two windows overlap by more than a narrow edge.
inline bool covers(const Rectangle& window, const Rectangle& other) {
    constexpr double edge = 40;
    Rectangle overlap = window.intersection(other);
    return overlap.width > edge && overlap.height > edge;
}
