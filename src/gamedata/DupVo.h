#pragma once
#include "base/value.h"

// A dungeon: a scene that a player or his team enters alone. The constructor reads its row in the table "duplicate".
struct DupVo {
    explicit DupVo(int32_t id);
    static int32_t limitOf(int32_t dungeon);  // the time limit in seconds; 0 for none

    int32_t id = 0;
    std::string name, desc;
    int32_t needLvl = 0;            // the level to enter it
    int32_t saodang = 0;            // the level to sweep it, which means to get the rewards without a fight
    int32_t maxnum = 0, num = 0;    // how often a player may enter it each day, and how often he still may today
    int32_t gold = 0, addgold = 0;  // the price of an additional entry, and by how much it rises each time
    int32_t yuanbao = 0;            // the ingots for finishing it at once
    int32_t hava = 0, indexType = 0;
    // The items of the reward, and the number of each. If the reward depends on the player's level, both lists contain
    // a list for each range of levels in `awarlvl`.
    Value awad, awadnum;
    Value awarlvl;   // these ranges of levels
    Value saodants;  // the currency and the price for sweeping it
    Value clbuynum;  // how many additional entries a player may buy each day, by his privilege

    struct Award {
        Value items, counts;
        bool operator==(const Award&) const = default;
    };
    // Returns the reward that a player with this level and number of rebirths gets for the dungeon. On some days the
    // rewards are larger: `day` is the day since the server was opened, where the first day is 1.
    Award cailaifuben(int32_t lvl, int32_t trangeLvl, int32_t day) const;
    // Returns the reward that the player of this client gets for the dungeon today.
    Award cailaifuben() const;
    // The index of the range of levels that contains the player's level. Ranges with numbers from 1000 on are ranges of
    // rebirths. If none fits, the first one is used.
    static int64_t cailiaoIndex(const Value& ranges, int32_t lvl, int32_t trangeLvl);
};

// The player's progress in one dungeon today: how often he has finished it, the entries that he has bought, and whether
// a reward is waiting.
struct DupInfoVo {
    int32_t id = 0;
    int32_t completenum = 0;             // how often he has finished it
    int32_t buynum = 0, clbuy = 0;       // additional entries that he has bought. Daily dungeons use the second number
    int32_t ishave = 0, isfirst = 0;     // a reward is waiting, and he has finished the dungeon at least once
    int32_t isJingyan = 0, isDaoju = 0;  // only for the seal of the demons: the kills, and whether a reward is waiting
};
