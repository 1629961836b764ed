#pragma once
#include "gamedata/ItemRecord.h"

// Why an item came or went. The player is told by the words of the texts 10171 and 10172 at that place; some changes
// pass in silence.
enum class Came : int32_t { Found, Bought, Reward, Picked, Back, Made, Prize, Traded, Mailed, Silent };
enum class Went : int32_t { Silent, Sold, Moved, Spent, Dropped, Merged, HandedIn, Traded, Used };

struct ContainerList {  // 500301
    int32_t container, length;
    std::vector<ItemRecord> items;
};

struct CameItem {
    ItemRecord item;  // as it is now
    int32_t changenum;
};
struct ItemsCame {  // 800121
    Came reason{};
    std::vector<CameItem> items;

    template <class Stream> void body(Stream& s) {
        auto count = static_cast<int32_t>(items.size());
        s(count);
        if (count <= 0) return;
        s(reason);
        for (int32_t i = 0; i < count && hasMore(s); ++i) {
            if (items.size() == static_cast<size_t>(i)) items.emplace_back();
            s(items[static_cast<size_t>(i)]);
        }
    }

private:
    // A count may say anything: the list ends with the bytes at the latest.
    template <class Stream> static bool hasMore(const Stream& s) {
        if constexpr (requires { s.left(); }) return s.left() > 0;
        else return true;
    }
};
struct WentItem {  // 800122 lists them
    int32_t seq, changenum;
    Went reason;
};

struct UseItem {  // 100304
    int32_t seq, count, fromTemporary, index;
};
struct UsedItem {  // 500304
    int32_t cid, count;
};

struct SlotCount {  // 100306 splits, 100317 takes out of the warehouse, 100318 puts into it, 100300 uses a list of them
    int32_t seq, count;
};

struct NpcPurchase {  // 100307
    int32_t npcid, cid, count, toTemporary;
};
struct MallPurchase {  // 102902
    int32_t cid, type, count, moneyType, npcid, toTemporary;
};

struct WearItem {  // 100252
    int32_t cid, seq, kind;
};

struct OwnMoney {  // 800123
    int64_t yb, bdyuanbao, money, gift;
};

struct PartLevel {
    int32_t reglvl, zhufu;
};
struct PartLevels {  // 501121; of the player, or of his hero
    int32_t owner;
    std::vector<PartLevel> parts;
};
