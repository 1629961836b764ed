#pragma once
#include <cstdint>
#include <vector>

struct TreasureSpot {  // 500332
    int32_t bagIndex = 0;
    int32_t mapIndex = 0;  // of the table "treasure", part "info"
};
struct TreasureDig {  // 100334
    int32_t bagIndex = 0, x = 0, y = 0, scene = 0;
};
struct TreasureChest {  // 500336
    struct Item {
        int32_t itemId = 0, itemNum = 0;
    };
    int32_t opened = 0;  // in this cave
    int32_t npc = 0, price = 0;
    std::vector<Item> items;
};
