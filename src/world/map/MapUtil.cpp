#include "world/map/MapUtil.h"

#include "base/random.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/map/Grid.h"
#include "world/map/MapData.h"

#include <algorithm>
#include <cmath>

namespace {

// Walks along the straight line between two cells, both included, with one cell for each step on its longer side.
class LineGenerator {
public:
    LineGenerator(Cell from, Cell to)
        : count(std::max(std::abs(to.x - from.x), std::abs(to.y - from.y)) + 1),
          at_(from),
          side_{to.x > from.x ? 1 : -1, to.y > from.y ? 1 : -1},
          length_(count - 1),
          width_(std::min(std::abs(to.x - from.x), std::abs(to.y - from.y))),
          error_(2 * width_ - length_),
          isSteep_(std::abs(to.y - from.y) > std::abs(to.x - from.x)) {}

    bool hasNext() const { return given_ < count; }
    Cell next(int steps = 1) {
        Cell given = at_;
        int& along = isSteep_ ? at_.y : at_.x;
        int& across = isSteep_ ? at_.x : at_.y;
        if (given_ == length_) ++given_;
        for (; steps > 0 && given_ < length_; --steps, ++given_) {
            if (error_ >= 0) {
                across += isSteep_ ? side_.x : side_.y;
                error_ -= 2 * length_;
            }
            along += isSteep_ ? side_.y : side_.x;
            error_ += 2 * width_;
        }
        return given;
    }

    const int count;

private:
    Cell at_;
    const Cell side_;
    const int length_, width_;
    int error_;
    const bool isSteep_;
    int given_ = 0;
};

constexpr double degrees = 57.29577951308232;

// Followers go by other steps than the figures: each one is that of the direction before it.
Cell followerStep(int direction) { return MapUtil::STEPS[direction > 1 ? direction - 1 : 8]; }

Cell moved(Cell from, Cell step, int times) { return {from.x + step.x * times, from.y + step.y * times}; }

double offset(double map, double point, double view) {
    return map < view ? (view - map) / 2 : std::clamp(view / 2 - point, view - map, 0.0);
}

}  // namespace

double MapUtil::walkStepDistance(int direction) {
    return std::hypot(STEPS[direction].x * Grid::cellWidth, STEPS[direction].y * Grid::cellHeight);
}

int MapUtil::getRotation(MapPoint from, MapPoint to) {
    double fromRight = std::atan2(from.y - to.y, to.x - from.x) * degrees;
    int fromUp = static_cast<int>(90 - fromRight);
    return fromUp > 180 ? fromUp - 360 : fromUp;
}

// A direction covers 45 degrees, of which its middle one is the straight one.
int MapUtil::getDirByPixel(MapPoint from, MapPoint to) { return (getRotation(from, to) + 22 + 360) / 45 % 8 + 1; }

int MapUtil::getArrowRotation(MapPoint from, MapPoint to) {
    double right = std::trunc(to.x - from.x), up = std::trunc(from.y - to.y);
    return static_cast<int>(std::atan2(up, right) * degrees + 90);
}

std::array<int, 4> MapUtil::getCanAttackDir(int direction) {
    auto turned = [&](int by) { return (direction - 1 + by + 8) % 8 + 1; };
    return {turned(-1), direction, turned(1), turned(2)};
}

MapPoint MapUtil::getRealPosition(Cell cell) {
    return {(cell.x + 0.5) * Grid::cellWidth, (cell.y + 0.5) * Grid::cellHeight};
}

Cell MapUtil::getPosition(MapPoint point) {
    return {static_cast<int>(std::floor(point.x / Grid::cellWidth)),
            static_cast<int>(std::floor(point.y / Grid::cellHeight))};
}

int MapUtil::getPathDistance(Cell a, Cell b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

Cell MapUtil::getNearest(Cell to, Cell from) {
    for (LineGenerator line(from, to); line.hasNext();)
        if (Cell cell = line.next(); session<MapData>().isWalk(cell)) return cell;
    return to;
}

std::vector<Cell> MapUtil::getpetendpoint(int direction, Cell leader, int behind, int followers, int aside) {
    int back = getFdir(direction);
    Cell base = moved(leader, followerStep(back), behind), side = followerStep(getTdir(back));
    std::vector<Cell> cells{base};
    for (int i = 0; i < followers; ++i) cells.push_back(moved(base, side, i ? aside : -aside));
    return cells;
}

MapPoint MapUtil::GetMapOffPoint(MapPoint size, MapPoint point, MapPoint view) {
    return {offset(size.x, point.x, view.x), offset(size.y, point.y, view.y)};
}

// For scripts: where followers go.
static Cell getMovePoint(int direction, const Cell& from, int steps) {
    return moved(from, followerStep(std::clamp(direction, 1, 8)), steps);
}
static Cell getPetMoveRandPoint(const Cell& from, int farthest) {
    int direction = 1 + static_cast<int>(chance() * 7.99f), steps = 1 + static_cast<int>(chance() * farthest);
    return getMovePoint(direction, from, std::min(steps, std::max(farthest, 1)));
}
static std::vector<Cell> pointsBehind(int direction, Cell leader, int behind, int aside) {
    return MapUtil::getpetendpoint(std::clamp(direction, 1, 8), leader, behind, 2, aside);
}
static const OfferAs steps("MapUtil.getMovePoint", getMovePoint, 5);
static const OfferAs followers("MapUtil.getpetendpoint", pointsBehind, 2);
static const Offer<getPetMoveRandPoint> randomStep("MapUtil");
