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
    int32_t best = 0, points = 0;
};
inline constexpr Command<TreasureDrawn(TreasureDraw)> drawTreasures{102603};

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
    int32_t free = 0, week = 0;
};

// The secret treasure.
struct MiBaoVo {
    struct Prize {
        int32_t itemId = 0, itemnum = 0;
    };
    int32_t jifen = 0, lunNum = 0;  // points, and turns of the wheel so far
    std::vector<int32_t> awarAll;   // what was won
    std::vector<int32_t> xunbaorr;  // points for which a reward was taken; below 0 those that he only keeps from before
    int32_t mikfday = 0;            // the date of its first day
    std::vector<Prize> swItemArr;   // what lies on the wheel
};

inline constexpr Command<void(OwnSlot seq)> fetchTreasure{100331};
inline constexpr Command<void()> takeTreasurePills{100337};
inline constexpr Command<void()> followTreasures{102601};
inline constexpr Command<void(int32_t page, int32_t cid)> exchangeTreasure{102605};
inline constexpr Push<void(std::vector<ItemCount>)> ownTreasureLog{801301};
inline constexpr Push<void(std::vector<ItemCount>)> gotTreasures{801304};
inline constexpr Push<void(std::string, int32_t)> treasureExchanged{801309};
