#include "world/map/MapUtil.h"

// The local server uses this function as well, to turn monsters and players.
int MapUtil::getDirection(Cell from, Cell to) {
    // The first index is the column of the goal: left of the start, the same or right of it. The second one is its row:
    // above, the same or below. If both cells are the same, the direction is 2.
    constexpr int directions[3][3] = {{8, 7, 6}, {1, 2, 5}, {2, 3, 4}};
    auto compare = [](int start, int goal) {
        if (goal < start) return 0;
        return goal == start ? 1 : 2;
    };
    return directions[compare(from.x, to.x)][compare(from.y, to.y)];
}
