#include "world/map/MapUtil.h"

#include "base/random.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/map/Grid.h"
#include "world/map/MapData.h"

#include <algorithm>
#include <cmath>

namespace {

// Returns one after the other the cells of the straight line between two cells, including both ends. It is Bresenham's
// algorithm: one step along the longer side for each cell, and now and then a step across it.
class LineGenerator {
public:
    LineGenerator(Cell from, Cell to)
        : current_(from),
          sign_{to.x > from.x ? 1 : -1, to.y > from.y ? 1 : -1},
          isSteep_(std::abs(to.y - from.y) > std::abs(to.x - from.x)),
          length_(std::max(std::abs(to.x - from.x), std::abs(to.y - from.y))),
          width_(std::min(std::abs(to.x - from.x), std::abs(to.y - from.y))),
          error_(2 * width_ - length_) {}

    bool hasNext() const { return returned_ <= length_; }
    Cell next() {
        Cell cell = current_;
        if (returned_ < length_) advance();
        ++returned_;
        return cell;
    }

private:
    void advance() {
        bool stepsAcross = error_ >= 0;
        if (isSteep_ || stepsAcross) current_.y += sign_.y;
        if (!isSteep_ || stepsAcross) current_.x += sign_.x;
        if (stepsAcross) error_ -= 2 * length_;
        error_ += 2 * width_;
    }

    Cell current_;
    const Cell sign_;  // 1 or -1 for each axis
    const bool isSteep_;
    const int length_, width_;  // the longer and the shorter side, in steps
    int error_;
    int returned_ = 0;  // the number of cells returned so far
};

constexpr double degrees = 57.29577951308232;  // in a radian

// The step by which the place of a follower is calculated. It leads into the next direction counterclockwise: for
// `right` to the upper right.
Cell followerStep(int direction) { return MapUtil::STEPS[direction > 1 ? direction - 1 : 8]; }

Cell moved(Cell from, Cell step, int times) { return {from.x + step.x * times, from.y + step.y * times}; }

// Calculates one coordinate of the map's position on the screen, see GetMapOffPoint. A map that is smaller than the
// screen lies in its middle.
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

// The direction that is nearest to the angle: each one covers the 22 degrees on both sides of it.
int MapUtil::getDirByPixel(MapPoint from, MapPoint to) {
    constexpr int fullCircle = 360, sector = 45, directions = 8;  // 360 keeps the angle positive
    return (getRotation(from, to) + sector / 2 + fullCircle) / sector % directions + 1;
}

int MapUtil::getArrowRotation(MapPoint from, MapPoint to) {
    double right = std::trunc(to.x - from.x), up = std::trunc(from.y - to.y);
    return static_cast<int>(std::atan2(up, right) * degrees + 90);
}

std::array<int, 4> MapUtil::getCanAttackDir(int direction) {
    auto turned = [&](int steps) { return (direction - 1 + steps + 8) % 8 + 1; };  // clockwise, in steps of 45 degrees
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
    LineGenerator line(from, to);
    while (line.hasNext()) {
        Cell cell = line.next();
        if (session<MapData>().isWalk(cell)) return cell;
    }
    return to;
}

std::vector<Cell> MapUtil::getpetendpoint(int direction, Cell leader, int behind, int followers, int aside) {
    int back = getFdir(direction);
    Cell middle = moved(leader, followerStep(back), behind), sideStep = followerStep(getTdir(back));
    std::vector<Cell> cells{middle};
    for (int i = 0; i < followers; ++i) cells.push_back(moved(middle, sideStep, i == 0 ? -aside : aside));
    return cells;
}

MapPoint MapUtil::GetMapOffPoint(MapPoint size, MapPoint point, MapPoint view) {
    return {offset(size.x, point.x, view.x), offset(size.y, point.y, view.y)};
}

// The next functions are only for scripts, which move their own followers. This one returns the cell that is so many
// steps away in this direction, the second one a random cell up to `farthest` steps away.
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
