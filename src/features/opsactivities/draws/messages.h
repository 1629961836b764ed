#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// Ingots that were bought and spent while the wheel is there, and how many of them its turns have used.
struct WheelState {
    int32_t dangwei = 0, czmoneynum = 0, xhmoneynum = 0, xhzuanshinum = 0, xhchounum = 0;
};

struct GrabChest {
    int32_t nums = 0, state = 0;
};
struct GrabState {
    int32_t dangwei = 1, chounum = 0;
    std::vector<GrabChest> listrr;  // those that were opened
};
inline constexpr Command<GrabState()> askPrizeGrab{103019};

inline constexpr Command<int32_t(int32_t times)> drawFromPrizeWheel{103020};
inline constexpr Command<void(int32_t chest)> openPrizeChest{103021};
inline constexpr Command<int32_t()> turnLuckyWheel{103023};
