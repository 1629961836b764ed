#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The state of the lucky wheel. Each turn needs a sum of ingots that the player has bought and another sum that he has
// spent, both since the activity began.
struct WheelState {
    int32_t dangwei = 0;                      // the row of the table "back_lucky_big_box"
    int32_t czmoneynum = 0, xhmoneynum = 0;   // the ingots that he has bought, and how many of them his turns have used
    int32_t xhzuanshinum = 0, xhchounum = 0;  // the ingots that he has spent, and how many of them his turns have used
};

struct GrabChest {
    int32_t nums = 0, state = 0;
};
// The state of the lucky grab (夺宝), in which draws also open chests.
struct GrabState {
    int32_t dangwei = 1;            // the row of the table "back_lucky_duobao"
    int32_t chounum = 0;            // how often the player has drawn
    std::vector<GrabChest> listrr;  // the chests that he has opened; `nums` is the chest's index
};
inline constexpr Command<GrabState()> askPrizeGrab{103019};

inline constexpr Command<int32_t(int32_t times)> drawFromPrizeWheel{103020};
inline constexpr Command<void(int32_t chest)> openPrizeChest{103021};
inline constexpr Command<int32_t()> turnLuckyWheel{103023};
