#include "world/map/MapUtil.h"

#include "script/session.h"
#include "world/map/Grid.h"
#include "world/map/LineGenerator.h"
#include "world/map/MapData.h"

#include <algorithm>
#include <cmath>

namespace {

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
