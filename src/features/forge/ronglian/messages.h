#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

// The state of the player's smelting furnace.
struct FurnaceRecord {
    struct Count {
        int32_t key = 0, count = 0;
    };
    // How often the player has bought each offer on a page of the furnace's shop. The keys are the indexes of the
    // offers.
    struct Page {
        int32_t index = 0;
        std::vector<Count> bought;
    };

    int32_t jifen = 0;  // points towards the next level
    int32_t lvl = 0;    // begins with 0; the player sees a number that is higher by 1
    int32_t money = 0;  // the currency of the furnace's shop
    std::vector<Count> ronglianDoc;
    std::vector<Page> shopDic;

    // How often the player has bought an offer.
    int32_t boughtOf(int32_t pageIndex, int32_t offerIndex) const {
        for (const Page& page : shopDic)
            for (const Count& offer : page.bought)
                if (page.index == pageIndex && offer.key == offerIndex) return offer.count;
        return 0;
    }
};
inline constexpr Command<FurnaceRecord()> askFurnace{103024};

struct Smelting {
    // Ordinary smelting is free of charge. Advanced smelting costs ingots, and gives more points and money.
    enum Type : int32_t { Ordinary, Advanced };
    int32_t type = Ordinary;
    std::vector<SlotCount> items;
};
inline constexpr Command<int32_t(Smelting)> smeltItems{103025};  // the answer is 1 if the furnace has got a new level

struct FurnacePurchase {
    int32_t page = 0, entry = 0, count = 0;
};
inline constexpr Command<void(FurnacePurchase)> buyFromFurnace{103026};
