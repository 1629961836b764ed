#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

// How the smelting furnace of a player stands.
struct FurnaceRecord {
    struct Count {
        int32_t key = 0, count = 0;
    };
    struct Page {
        int32_t index = 0;
        std::vector<Count> bought;  // by the entry's place
    };

    int32_t jifen = 0;  // points towards the next level
    int32_t lvl = 0;    // from 0
    int32_t money = 0;
    std::vector<Count> ronglianDoc;
    std::vector<Page> shopDic;

    int32_t boughtOf(int32_t page, int32_t entry) const {
        for (const Page& known : shopDic)
            for (const Count& one : known.bought)
                if (known.index == page && one.key == entry) return one.count;
        return 0;
    }
};
inline constexpr Command<FurnaceRecord()> askFurnace{103024};

struct Smelting {
    int32_t type = 0;  // 0 ordinary, 1 advanced
    std::vector<SlotCount> items;
};
inline constexpr Command<int32_t(Smelting)> smeltItems{103025};

struct FurnacePurchase {
    int32_t page = 0, entry = 0, count = 0;
};
inline constexpr Command<void(FurnacePurchase)> buyFromFurnace{103026};
