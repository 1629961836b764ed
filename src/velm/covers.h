#pragma once
#include "velm/UIBase3D.h"

inline Rectangle areaOf(const UIBase3D& part) { return {part.x(), part.y(), part.width(), part.height()}; }

// Whether one hides more than an edge of the other.
inline bool covers(const Rectangle& one, const Rectangle& other) {
    constexpr double edge = 40;
    Rectangle common = one.intersection(other);
    return common.width > edge && common.height > edge;
}
