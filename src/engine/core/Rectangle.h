#pragma once
#include <algorithm>

struct Rectangle {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool contains(double px, double py) const { return px >= x && py >= y && px < right() && py < bottom(); }
    // The area that both rectangles cover. All its fields are 0 if they don't overlap.
    Rectangle intersection(const Rectangle& other) const {
        double left = std::max(x, other.x), top = std::max(y, other.y);
        Rectangle both{left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
        return both.width > 0 && both.height > 0 ? both : Rectangle{};
    }
    bool operator==(const Rectangle&) const = default;
};
