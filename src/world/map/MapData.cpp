#include "world/map/MapData.h"

#include "base/random.h"
#include "velm/Image.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int attempts = 1000;   // of getWalkRandom
constexpr int markedRange = 24;  // cells around the player in which drawrect marks the closed ones

// Calls `f` with each character that blocks the way. There are scenes in which players can walk through each other, or
// through monsters and pets.
template <class F> void eachInTheWay(const MapData& map, F f) {
    bool doUsersBlock = MapUtil::ISaddCLOSE(true), doOthersBlock = MapUtil::ISaddCLOSE(false);
    for (const Standing& character : map.standing()) {
        bool blocks = character.kind == Standing::User ? doUsersBlock : doOthersBlock;
        if (blocks) f(character);
    }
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
    eachInTheWay(*this, [&](const Standing& character) {
        if (character.pathPosition == cell) isFree = false;
    });
    return isFree;
}

std::optional<Cell> MapData::getWalkRandom() const {
    for (int i = 0; i < attempts; ++i) {
        Cell cell{static_cast<int>(chance() * grid_.xLen), static_cast<int>(chance() * grid_.yLen)};
        if (isWalk(cell)) return cell;
    }
    return {};
}

std::vector<Cell> MapData::findPath(Cell from, Cell to, int maxStep) {
    finder_.findPath(from, to, maxStep, closedCells());
    return std::move(finder_.path);
}

// The cells that a path has to avoid. A character that is walking blocks the cell on which its walk ends, not the one
// that it is leaving. Heroes block nothing, because they step aside.
std::vector<Cell> MapData::closedCells() const {
    std::vector<Cell> cells = barriers;
    eachInTheWay(*this, [&](const Standing& character) {
        bool endsAtPlayer = character.walkEnding == currPoint;
        if (character.kind != Standing::Hero && !endsAtPlayer) cells.push_back(character.walkEnding);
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
