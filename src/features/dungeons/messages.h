#pragma once
#include "gamedata/Scenes.h"

#include <cstdint>
#include <string>
#include <vector>

struct DungeonId {  // 102116, 102119: a dungeon, and a kind that is always 0
    int32_t id = 0, type = 0;
};
struct DungeonRecord {  // 502106 lists them
    int32_t id = 0, completenum = 0, buynum = 0, isfirst = 0, clbuy = 0;
};
struct DungeonState {  // 502105
    int32_t id = 0, completenum = 0, buynum = 0, ishave = 0, isfirst = 0;
    int32_t isJingyan = 0, isDaoju = 0;  // only of the defence against demons

    template <class Stream> void body(Stream& s) {
        s(id, completenum, buynum, ishave, isfirst);
        if (id == MAP_FENGMO) s(isJingyan, isDaoju);
    }
};
struct DungeonTargets {  // 801014: who is to be killed
    int32_t monsters = 0, bosses = 0;
};
struct GuildBoss {              // stands behind them in the dungeon of the guild's boss
    int32_t time = 0, num = 0;  // seconds that are left, and bosses that live
};
struct GuildWave {  // 801019: of those whom the guild holds off
    int32_t curr = 0, max = 10, time = 0;
};
struct DungeonCount {  // 502111: runs in the ruins today
    int32_t id = 0, completenum = 0;
};
struct RuinsFind {  // 502618: who got what, and where
    std::string name;
    int32_t itemid = 0, mapid = 0;
};
struct MinedGoods {
    int32_t item = 0, num = 0;
};
struct Miner {        // 502311
    int32_t lvl = 0;  // 0 for nobody
    int32_t hezuichu = 0;
    int32_t time = 0;  // when he began to dig, 0 while he is idle
    std::vector<MinedGoods> goods;
};
struct AbroadRankingAsk {  // 100967: places from 1
    int32_t type = 0, from = 0, to = 0;

    void turn(int page, int rows) {
        from = (page - 1) * rows + 1;
        to = page * rows;
    }
    bool operator==(const AbroadRankingAsk&) const = default;
};
struct AbroadRanked {
    int32_t index = 0;
    int64_t id = 0;  // 0 where nobody has got that high
    std::string name, familyName;
    int32_t faction = 0, value = 0;
};
struct AbroadRanking {  // 500967
    int32_t total = 0;
    std::vector<AbroadRanked> rows;
    int32_t own = 0;
};
