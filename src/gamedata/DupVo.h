#pragma once
#include "base/value.h"

// A dungeon as its row tells it.
struct DupVo {
    explicit DupVo(int32_t id);
    static int32_t limitOf(int32_t dungeon);  // seconds; 0 for as long as one likes

    int32_t id = 0;
    std::string name, desc;
    int32_t needLvl = 0, saodang = 0;  // levels that it takes to enter it, and to sweep it
    int32_t maxnum = 0, num = 0;       // entries a day, and how many are left
    int32_t gold = 0, addgold = 0;     // price of another entry, and how much more the next one costs
    int32_t yuanbao = 0;               // price of being through at once
    int32_t hava = 0, indexType = 0;
    Value awad, awadnum, awarlvl;  // what it brings; some have lists for ranges of levels
    Value saodants, clbuynum;

    struct Award {
        Value items, counts;
        bool operator==(const Award&) const = default;
    };
    // For a player of this level, or so often reborn, on this day of the server.
    Award cailaifuben(int32_t lvl, int32_t trangeLvl, int32_t day) const;
    Award cailaifuben() const;  // for the player, today
    // The place of the range that holds him. Ranges from 1000 on are for those who were reborn; it is the first where
    // none fits.
    static int64_t cailiaoIndex(const Value& ranges, int32_t lvl, int32_t trangeLvl);
};

// What the player has done there today.
struct DupInfoVo {
    int32_t id = 0, completenum = 0, buynum = 0, clbuy = 0;
    int32_t ishave = 0, isfirst = 0, isJingyan = 0, isDaoju = 0;
};
