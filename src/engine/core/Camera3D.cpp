/*
 * Maps the window's pixels to the range from -1 to 1: at width 800, x = 800 gives 800 * 2 / 800 -
 * 1 = 1.
 */
#include "engine/core/Camera3D.h"

void EngineCamera3D::resize(int width, int height) {
    width_ = width;
    height_ = height;
    // A length of 0 would divide by zero.
    auto span = [](int length) { return 2 / static_cast<float>(std::max(1, length)); };
    perspectiveProjection =
        Matrix3D{{{span(width), 0, 0, 0}, {0, span(height), 0, 0}, {0, 0, 1.0f / 400000, 0}, {-1, 1, 0, 1}}};
    projectionChanged = true;
}
