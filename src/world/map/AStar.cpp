#include "world/map/AStar.h"

#include "world/map/Grid.h"

#include <algorithm>
#include <utility>

namespace {

constexpr uint32_t closedForever = UINT32_MAX;

// How long a search without a limit goes on by itself. Scenes of up to 200 x 200 cells are looked at whole.
constexpr int patience = 400000;

struct Step {
    int x, y, cost;
};
constexpr Step steps[] = {{-1, -1, 14}, {0, -1, 10}, {1, -1, 14}, {-1, 0, 10},
                          {1, 0, 10},   {-1, 1, 14}, {0, 1, 10},  {1, 1, 14}};

}  // namespace

AStar::AStar(const Grid& grid)
    : columns_(grid.xLen),
      rows_(grid.yLen),
      stride_(rows_ + 2),
      nodes_(static_cast<size_t>(columns_ + 2) * stride_, Node{closedForever, 0, 0}),
      open_(nodes_.size()) {
    for (int x = 0; x < columns_; ++x)
        for (int y = 0; y < rows_; ++y)
            if (grid.isOpen({x, y})) nodes_[index({x, y})].state = 0;
}

// Places outside of the grid stand for the closed cells around it.
int32_t AStar::index(Cell cell) const {
    return (std::clamp(cell.x, -1, columns_) + 1) * stride_ + std::clamp(cell.y, -1, rows_) + 1;
}

// More than a way costs that may go diagonally: searches head for the goal rather than find the shortest way.
int32_t AStar::distance(Cell cell) const { return 10 * (std::abs(cell.x - to_.x) + std::abs(cell.y - to_.y)); }

bool AStar::findPath(Cell from, Cell to, int maxStep, std::span<const Cell> closed) {
    path.clear();
    int32_t current = index(from), goal = index(to);
    if (nodes_[current].state == closedForever) return false;
    begin(current, cellOf(goal), closed);
    for (int looked = 0; current != goal; current = open_.pop()) {
        looked += lookAround(current);
        bool isTired = looked > (maxStep ? maxStep : patience);
        if (open_.size() && !isTired) continue;
        bool isJoined = open_.size() && !maxStep && joinFromGoal(goal);
        keepPath(isJoined ? goal : best_);
        return isJoined;
    }
    keepPath(goal);
    return true;
}

void AStar::begin(int32_t from, Cell to, std::span<const Cell> closed) {
    search_ += 2;
    for (Cell cell : closed)
        if (Node& node = nodes_[index(cell)]; node.state < search_) node.state = search_ + 1;
    to_ = to;
    best_ = from, bestDistance_ = distance(cellOf(from));
    nodes_[from] = {search_, 0, -1};
    open_.clear();
}

// Says how many neighbours there were.
int AStar::lookAround(int32_t current) {
    Cell cell = cellOf(current);
    int32_t g = nodes_[current].g;
    int looked = 0;
    for (const Step& step : steps) {
        int32_t next = current + step.x * stride_ + step.y;
        if (nodes_[next].state > search_) continue;
        reach(next, {cell.x + step.x, cell.y + step.y}, g + step.cost, current);
        ++looked;
    }
    return looked;
}

void AStar::reach(int32_t next, Cell cell, int32_t g, int32_t parent) {
    Node& node = nodes_[next];
    bool isKnown = node.state == search_;
    if (isKnown && node.g <= g) return;
    node = {search_, g, parent};
    int32_t h = distance(cell);
    if (isKnown) return open_.rescoreElement(next, g + h);
    open_.push(next, g + h);
    if (h < bestDistance_) best_ = next, bestDistance_ = h;
}

// A search that would hold up the frame is met from the other end, which is quick because it weighs nothing. When all
// around the goal is seen without a meeting, the goal is shut off.
bool AStar::joinFromGoal(int32_t goal) {
    if (nodes_[goal].state > search_) return false;
    std::vector<int32_t> seen{goal};
    nodes_[goal] = {search_ + 1, 0, -1};
    for (size_t i = 0; i < seen.size(); ++i) {
        for (const Step& step : steps) {
            int32_t next = seen[i] + step.x * stride_ + step.y;
            if (nodes_[next].state == search_) {
                for (int32_t cell = seen[i]; cell != -1;) {
                    int32_t further = std::exchange(nodes_[cell].parent, next);
                    next = std::exchange(cell, further);
                }
                return true;
            }
            if (nodes_[next].state > search_) continue;
            nodes_[next] = {search_ + 1, 0, seen[i]};
            seen.push_back(next);
        }
    }
    return false;
}

void AStar::keepPath(int32_t last) {
    for (int32_t cell = last; cell != -1; cell = nodes_[cell].parent) path.push_back(cellOf(cell));
    std::ranges::reverse(path);
}
