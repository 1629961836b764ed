#include "world/map/AStar.h"

#include "world/map/Grid.h"

namespace {

constexpr uint32_t closedForever = UINT32_MAX;

// How long a search without a limit goes on by itself: a scene of 200 x 200 cells is looked at whole.
constexpr int longestSearch = 8 * 200 * 200;

struct Step {
    int x, y;
    uint32_t cost;
};
// In the order in which they are tried.
constexpr Step steps[] = {{-1, -1, 14}, {0, -1, 10}, {1, -1, 14}, {-1, 0, 10},
                          {1, 0, 10},   {-1, 1, 14}, {0, 1, 10},  {1, 1, 14}};
constexpr uint32_t stepCount = std::size(steps), noStep = stepCount;
constexpr uint32_t opposite(uint32_t step) { return stepCount - 1 - step; }

}  // namespace

AStar::AStar(const Grid& grid)
    : columns_(grid.xLen),
      rows_(grid.yLen),
      stride_(rows_ + 2),
      nodes_(static_cast<size_t>(columns_ + 2) * stride_, Node{closedForever, noStep, 0}),
      open_(nodes_.size()) {
    for (uint32_t i = 0; i < stepCount; ++i) offsets_[i] = steps[i].x * stride_ + steps[i].y;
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
        bool isTired = looked > (maxStep ? maxStep : longestSearch);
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
    best_ = from;
    bestDistance_ = distance(cellOf(from));
    nodes_[from] = {search_, noStep, 0};
    open_.clear();
}

// Says how many neighbours there were.
int AStar::lookAround(int32_t current) {
    Cell cell = cellOf(current);
    uint32_t cost = nodes_[current].cost;
    int looked = 0;
    for (uint32_t i = 0; i < stepCount; ++i) {
        int32_t next = current + offsets_[i];
        if (nodes_[next].state > search_) continue;
        reach(next, {cell.x + steps[i].x, cell.y + steps[i].y}, i, cost + steps[i].cost);
        ++looked;
    }
    return looked;
}

void AStar::reach(int32_t next, Cell cell, uint32_t step, uint32_t cost) {
    Node& node = nodes_[next];
    bool isKnown = node.state == search_;
    if (isKnown && node.cost <= cost) return;
    node = {search_, step, cost};
    int32_t h = distance(cell), f = static_cast<int32_t>(cost) + h;
    if (isKnown) return open_.rescoreElement(next, f);
    open_.push(next, f);
    if (h < bestDistance_) {
        best_ = next;
        bestDistance_ = h;
    }
}

// A search that would hold up the frame is met from its other end, which is quick because nothing is weighed there.
// When they don't meet, the goal is shut off.
bool AStar::joinFromGoal(int32_t goal) {
    if (nodes_[goal].state > search_) return false;
    nodes_[goal] = {search_ + 1, noStep, 0};
    std::vector<int32_t> seen{goal};
    for (size_t i = 0; i < seen.size(); ++i)
        for (uint32_t step = 0; step < stepCount; ++step) {
            int32_t next = seen[i] + offsets_[step];
            Node& node = nodes_[next];
            if (node.state == search_) {
                turnAround(seen[i], opposite(step));
                return true;
            }
            if (node.state > search_) continue;
            node = {search_ + 1, step, 0};
            seen.push_back(next);
        }
    return false;
}

// The way from the goal becomes one to the goal, which `step` leads to.
void AStar::turnAround(int32_t cell, uint32_t step) {
    while (true) {
        uint32_t before = nodes_[cell].step;
        nodes_[cell].step = step;
        if (before == noStep) return;
        cell -= offsets_[before];
        step = opposite(before);
    }
}

void AStar::keepPath(int32_t last) {
    path.push_back(cellOf(last));
    while (nodes_[last].step != noStep) {
        last -= offsets_[nodes_[last].step];
        path.push_back(cellOf(last));
    }
    std::ranges::reverse(path);
}
