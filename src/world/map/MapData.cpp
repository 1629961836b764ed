#include "world/map/MapData.h"

#include "base/random.h"
#include "velm/Image.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int draws = 1000, markedRange = 24;

// Scenes may let players walk through each other, and through all else that lives.
template <class F> void eachInTheWay(const MapData& map, F f) {
    bool users = MapUtil::ISaddCLOSE(true), others = MapUtil::ISaddCLOSE(false);
    for (const Standing& thing : map.standing())
        if (thing.kind == Standing::User ? users : others) f(thing);
}

}  // namespace

bool MapData::setPathDataBa(std::string_view file) {
    auto read = Grid::read(file);
    if (!read) return false;
    grid_ = *std::move(read);
    finder_ = AStar(grid_);
    barriers.clear();
    return true;
}

bool MapData::isWalkpoint(Cell cell) const {
    bool isFree = true;
    eachInTheWay(*this, [&](const Standing& thing) { isFree &= thing.pathPosition != cell; });
    return isFree;
}

std::optional<Cell> MapData::getWalkRandom() const {
    for (int i = 0; i < draws; ++i) {
        Cell cell{static_cast<int>(chance() * grid_.xLen), static_cast<int>(chance() * grid_.yLen)};
        if (isWalk(cell)) return cell;
    }
    return {};
}

std::vector<Cell> MapData::findPath(Cell from, Cell to, int maxStep) {
    finder_.findPath(from, to, maxStep, closedCells());
    return std::move(finder_.path);
}

// Who walks leaves his place, so it is the end of his walk that counts. Heroes get out of the way.
std::vector<Cell> MapData::closedCells() const {
    std::vector<Cell> cells = barriers;
    eachInTheWay(*this, [&](const Standing& thing) {
        if (thing.kind != Standing::Hero && thing.walkEnding != currPoint) cells.push_back(thing.walkEnding);
    });
    return cells;
}

void MapData::drawrect(UIBase3D& canvas) const {
    canvas.removeAllChild();
    for (int x = currPoint.x - markedRange; x <= currPoint.x + markedRange; ++x)
        for (int y = currPoint.y - markedRange; y <= currPoint.y + markedRange; ++y) {
            if (isWalk({x, y})) continue;
            auto& mark = canvas.add<Image>("testui");
            mark.setSize(Grid::cellWidth - 1, Grid::cellHeight - 1);
            mark.setPosition(x * Grid::cellWidth, y * Grid::cellHeight);
            mark.color(0xFF0000);
            mark.alpha(0.7);
        }
}
