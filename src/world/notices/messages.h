#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Statue {
    int32_t scenId = 0;
    int64_t jueId = 0;  // whose it is
    std::string names;
};
struct TreasurePoints {
    int32_t id = 0, jifen = 0;
};
struct PieceCount {
    struct Piece {
        int32_t part = 0, num = 0;
    };
    int32_t id = 0;
    std::vector<Piece> arr;
};
// What the firm that runs the platform knows of the player there, 800315. The fields between are unknown to us.
struct PlatformVip {
    int32_t isHorL = 0, hlvl = 0, nhlvl = 0, value4 = 0, value5 = 0, bluelvl = 0, nbluelvl = 0;
    int32_t value8 = 0, value9 = 0, value10 = 0, value11 = 0, value12 = 0;
    std::vector<int32_t> list1, list2, list3;
};
