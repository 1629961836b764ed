#pragma once
#include <cstdint>
#include <vector>

struct TreasureSpot {  // 500332
    int32_t bagIndex;
    int32_t mapIndex;  // of the table "treasure", part "info"
};
struct TreasureDig {  // 100334
    int32_t bagIndex, x, y, scene;
};
struct TreasureChest {  // 500336
    struct Item {
        int32_t itemId, itemNum;
    };
    int32_t opened;  // in this cave
    int32_t npc, price;
    std::vector<Item> items;
};
