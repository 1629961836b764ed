#include "world/map/MapUtil.h"

// The server turns its monsters by it as well, and has no map to look at.
int MapUtil::getDirection(Cell from, Cell to) {
    int x = to.x > from.x ? 2 : to.x == from.x, y = to.y > from.y ? 2 : to.y == from.y;
    constexpr int directions[3][3] = {{8, 7, 6}, {1, 2, 5}, {2, 3, 4}};
    return directions[x][y];
}
