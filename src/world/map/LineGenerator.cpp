/*
 * Walks the line in whole numbers. `error_` tracks the sideways drift, and once it isn't negative,
 * the step also goes across.
 */
#include "world/map/LineGenerator.h"

LineGenerator::LineGenerator(Cell from, Cell to)
    : count(std::max(std::abs(to.x - from.x), std::abs(to.y - from.y)) + 1),
      at_(from),
      side_{to.x > from.x ? 1 : -1, to.y > from.y ? 1 : -1},
      length_(count - 1),
      width_(std::min(std::abs(to.x - from.x), std::abs(to.y - from.y))),
      error_(2 * width_ - length_),
      isSteep_(std::abs(to.y - from.y) > std::abs(to.x - from.x)) {}

Cell LineGenerator::next(int steps) {
    Cell given = at_;
    int& along = isSteep_ ? at_.y : at_.x;
    int& across = isSteep_ ? at_.x : at_.y;
    if (given_ == length_) ++given_;
    // Too many steps stop at the goal, so the next call still returns it. From (0, 0) to (4, 2):
    // (1, 1), (2, 1), (3, 2), (4, 2).
    for (; steps > 0 && given_ < length_; --steps, ++given_) {
        if (error_ >= 0) across += isSteep_ ? side_.x : side_.y, error_ -= 2 * length_;
        along += isSteep_ ? side_.y : side_.x;
        error_ += 2 * width_;
    }
    return given;
}
