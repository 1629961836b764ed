#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The place to which a treasure map leads.
struct TreasureSpot {
    int32_t bagIndex = 0;  // the map's slot in the bag
    int32_t mapIndex = 0;  // the row in the part "info" of the table "treasure"
};
inline constexpr Command<TreasureSpot(OwnSlot seq)> readTreasureMap{100332};

struct TreasureDig {
    int32_t bagIndex = 0, x = 0, y = 0, scene = 0;
};
// The answer is the dungeon with the chests.
inline constexpr Command<int32_t(TreasureDig)> digForTreasure{100334};

struct TreasureChest {
    struct Item {
        int32_t itemId = 0, itemNum = 0;
    };
    int32_t opened = 0;  // how many chests the player has opened in this cave
    int32_t npc = 0, price = 0;
    std::vector<Item> items;
};
inline constexpr Command<TreasureChest(int32_t pays, int32_t npc)> openTreasureChest{100336};
