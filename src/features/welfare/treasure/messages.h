#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct TreasureDraw {
    int32_t kind = 0, count = 0;
};
struct TreasureDrawn {
    int32_t best = 0;    // the most valuable item
    int32_t points = 0;  // the player's points after the draw
};
inline constexpr Command<TreasureDrawn(TreasureDraw)> drawTreasures{102603};

// A prize of the secret treasure, and how often the player has turned its wheel.
struct TreasureWon {
    int32_t cid = 0, turns = 0;
};
struct TreasureFinder {
    int64_t id = 0;
    std::string name;
    std::vector<ItemCount> items;
};
inline constexpr Push<void(std::vector<TreasureFinder>)> treasureLog{801302};
inline constexpr Push<void(TreasureFinder)> treasureFound{801303};

struct TreasureCounts {
    int32_t free = 0;  // the free draws that are left today
    int32_t week = 0;  // how often the player has drawn this week
};

// The player's state in the secret treasure.
struct MiBaoVo {
    struct Prize {
        int32_t itemId = 0, itemnum = 0;
    };
    int32_t jifen = 0;             // the player's points
    int32_t lunNum = 0;            // how often he has turned the wheel
    std::vector<int32_t> awarAll;  // the item ids of the prizes that he has won
    // The points of the rewards that he has claimed. A negative number means that he had the points already before this
    // week, and must get more of them before he can claim the reward.
    std::vector<int32_t> xunbaorr;
    int32_t mikfday = 0;           // the date of the first day
    std::vector<Prize> swItemArr;  // the prizes on the wheel
};

inline constexpr Command<void(OwnSlot seq)> fetchTreasure{100331};
inline constexpr Command<void()> takeTreasurePills{100337};
inline constexpr Command<void()> followTreasures{102601};
inline constexpr Command<void(int32_t page, int32_t cid)> exchangeTreasure{102605};
inline constexpr Push<void(std::vector<ItemCount>)> ownTreasureLog{801301};
inline constexpr Push<void(std::vector<ItemCount>)> gotTreasures{801304};
inline constexpr Push<void(std::string, int32_t)> treasureExchanged{801309};
