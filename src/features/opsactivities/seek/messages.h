#pragma once
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct FoundItem {
    int32_t itemId = 0, itemNum = 0;
};

// How high the player has climbed.
struct RiseState {
    int32_t dangwei = 1, czmoney = 0, xhmoney = 0;  // ingots that were bought, and how many of them draws have used
    int32_t ceng = 0;                               // from 0 to 3
    std::vector<FoundItem> jilu;                    // what he has won
};

struct Climbed {
    int32_t unused1 = 0, unused2 = 0;
};

struct OpenCell {
    int32_t index = 0;
    std::vector<FoundItem> items;
};
struct BoardNumber {
    int32_t index = 0, value = 0;
};
struct SeekState {
    int32_t dangwei = 0;
    std::vector<std::vector<OpenCell>> boards;
    std::vector<BoardNumber> dajian;    // the grand prize of each board
    std::vector<BoardNumber> chongzhi;  // how often each was laid out anew

    Value make() const;  // as scripts know it
};
inline constexpr Command<SeekState()> askSeeking{103010};

struct SeekAction {
    int32_t board = 0, cell = 0, reset = 0, refresh = 0;
};
