#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/OwnSlot.h"

struct ContainerList {  // 500301
    int32_t container = 0, length = 0;
    std::vector<ItemRecord> items;
};

struct CameItem {
    ItemRecord item;  // as it is now
    int32_t changenum = 0;
};
struct ItemsCame {  // 800121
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
struct WentItem {  // 800122 lists them
    int32_t seq = 0, changenum = 0;
    Went reason{};
};

struct UseItem {  // 100304
    OwnSlot seq;
    int32_t count = 0, fromTemporary = 0, index = 0;
};

struct SlotCount {  // 100306 splits, 100317 takes out of the warehouse, 100318 puts into it, 100300 uses a list of them
    OwnSlot id;
    int32_t counts = 0;
};

struct NpcPurchase {  // 100307
    int32_t npcid = 0, cid = 0, count = 0, toTemporary = 0;
};
struct MallPurchase {  // 102902
    int32_t cid = 0, type = 0, count = 0, moneyType = 0, npcid = 0, toTemporary = 0;
};

struct WearItem {  // 100252
    int32_t cid = 0;
    OwnSlot seq;
    int32_t kind = 0;
};

struct OwnMoney {  // 800123
    int64_t yb = 0, bdyuanbao = 0, money = 0, gift = 0;
};

struct PartLevel {
    int32_t reglvl = 0, zhufu = 0;
};
struct PartLevels {  // 501121; of the player, or of his hero
    int32_t owner = 0;
    std::vector<PartLevel> parts;
};
