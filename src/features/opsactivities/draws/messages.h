#pragma once
#include <cstdint>
#include <vector>

// 503022: ingots that were bought and spent while the wheel is there, and how many of them its turns have used.
struct WheelState {
    int32_t dangwei = 0, czmoneynum = 0, xhmoneynum = 0, xhzuanshinum = 0, xhchounum = 0;
};

struct GrabChest {
    int32_t nums = 0, state = 0;
};
struct GrabState {  // 503019
    int32_t dangwei = 1, chounum = 0;
    std::vector<GrabChest> listrr;  // those that were opened
};
