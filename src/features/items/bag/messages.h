#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

// The items in a container, such as the bag, and the number of its slots.
struct ContainerList {
    int32_t container = 0, length = 0;  // a SequenceUtil::Container, and the number of its slots
    std::vector<ItemRecord> items;
};
inline constexpr Command<ContainerList(int32_t container)> listContainer{100301};

struct CameItem {
    ItemRecord item;        // the whole stack after the change
    int32_t changenum = 0;  // how many were added
};
// Items that were added to the player's containers.
struct ItemsCame {
    Came reason{};
    std::vector<CameItem> items;

    template <class Stream> void body(Stream& s) {
        auto count = static_cast<int32_t>(items.size());
        s(count);
        if (count <= 0) return;
        s(reason);
        s.items(items, count, [&](CameItem& item) { s(item); });
    }
};
inline constexpr Push<void(ItemsCame)> gotItems{800121};

struct WentItem {
    int32_t seq = 0, changenum = 0;  // the slot, and how many were removed from it
    Went reason{};
};
inline constexpr Push<void(std::vector<WentItem>)> lostItems{800122};

// Some items of a stack: those that are split off, used, or moved into the warehouse or out of it.
struct SlotCount {
    OwnSlot id;
    int32_t counts = 0;
};
inline constexpr Command<void(std::vector<SlotCount>)> useItems{100300};
inline constexpr Command<void(SlotCount)> splitItem{100306};

struct MallPurchase {
    int32_t cid = 0, type = 0, count = 0, moneyType = 0, npcid = 0, toTemporary = 0;
};

struct WearItem {
    int32_t cid = 0;
    OwnSlot seq;
    int32_t kind = 0;  // only scripts set it
};
inline constexpr Command<void(WearItem)> wearItem{100252};

struct OwnMoney {
    int64_t yb = 0, bdyuanbao = 0, money = 0, gift = 0;  // ingots, bound ingots, coins and bound coins
};
inline constexpr Push<void(OwnMoney)> purseChanged{800123};

// The level to which a part of the body is enhanced, and the luck that failed attempts have given for the next one.
struct PartLevel {
    int32_t reglvl = 0, zhufu = 0;
};
struct PartLevels {
    int32_t owner = 0;  // 0: the player; 1: his hero
    std::vector<PartLevel> parts;
};
inline constexpr Command<PartLevels(int32_t owner)> listPartLevels{101121};

inline constexpr Command<void(int32_t cid, OwnSlot slot)> wearInSiege{100243};
inline constexpr Command<void(OwnSlot slot)> takeOffItem{100251};
inline constexpr Command<void(OwnSlot container)> sortContainer{100302};
inline constexpr Command<void(OwnSlot slot, OwnSlot other)> swapItems{100303};
inline constexpr Command<void(OwnSlot slot)> throwAwayItem{100305};
inline constexpr Command<void(int32_t seq)> takeBackFromTrade{100403};
inline constexpr Command<void(int32_t cid, int32_t takesOff)> wearMountGear{100683};
// A container of the player has got more slots. `kind` is 1 for the bag, and `length` the new number of slots. The
// client doesn't use the two numbers between them.
inline constexpr Push<void(int32_t kind, int32_t unused, int32_t alsoUnused, int32_t length)> bagGrew{800124};
inline constexpr Push<void(int32_t luck, int32_t outcome)> weaponLuckChanged{801601};
