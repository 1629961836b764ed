#pragma once
#include "gamedata/Scenes.h"
#include "net/Message.h"
#include "world/notices/messages.h"

#include <cstdint>
#include <string>
#include <vector>

struct DungeonId {  // a dungeon, and a kind that is always 0
    int32_t id = 0, type = 0;
};
inline constexpr Command<DungeonId(int32_t id, int32_t count)> buyDungeonRuns{102120};

struct DungeonRecord {
    int32_t id = 0, completenum = 0, buynum = 0, isfirst = 0, clbuy = 0;
};
struct DungeonState {
    int32_t id = 0, completenum = 0, buynum = 0, ishave = 0, isfirst = 0;
    int32_t isJingyan = 0, isDaoju = 0;  // only of the defence against demons

    template <class Stream> void body(Stream& s) {
        s(id, completenum, buynum, ishave, isfirst);
        if (id == MAP_FENGMO) s(isJingyan, isDaoju);
    }
};
struct DungeonTargets {  // who is to be killed
    int32_t monsters = 0, bosses = 0;
};
struct GuildBoss {              // stands behind them in the dungeon of the guild's boss
    int32_t time = 0, num = 0;  // seconds that are left, and bosses that live
};
struct GuildWave {  // of those whom the guild holds off
    int32_t curr = 0, max = 10, time = 0;
};
inline constexpr Push<void(GuildWave)> newGuildWave{801019};

struct DungeonCount {  // runs in the ruins today
    int32_t id = 0, completenum = 0;
};
struct RuinsFind {  // who got what, and where
    std::string name;
    int32_t itemid = 0, mapid = 0;
};
struct MinedGoods {
    int32_t item = 0, num = 0;
};
struct Miner {
    int32_t lvl = 0;  // 0 for nobody
    int32_t hezuichu = 0;
    int32_t time = 0;  // when he began to dig, 0 while he is idle
    std::vector<MinedGoods> goods;
};
inline constexpr Command<Miner(int32_t)> askMine{102311};

struct AbroadRankingAsk {  // places from 1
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
struct AbroadRanking {
    int32_t total = 0;
    std::vector<AbroadRanked> rows;
    int32_t own = 0;
};

inline constexpr Command<void(int32_t id)> enterDungeon{102101};
inline constexpr Command<void(int32_t runs)> pauseDungeon{102121};
inline constexpr Command<void()> buyMiningTime{102301};  // the local server has no answer
inline constexpr Command<void(int32_t)> hireMiner{102312};
inline constexpr Command<void(int32_t)> dispatchMiner{102315};
inline constexpr Command<int32_t()> askMineFloor{103101};
inline constexpr Command<void()> enterMineTower{103102};
inline constexpr Push<void(int32_t id)> dungeonEnded{801011};
inline constexpr Incoming newDungeonTargets{801014};  // its body has several forms
inline constexpr Push<void()> dungeonFailed{801021};
// The client has no use for these two.
inline constexpr Push<void(int32_t)> guildGuardsChanged{801020}, guildGuardLifeChanged{801023};
inline constexpr Push<void()> mineTowerFailed{801702};
inline constexpr Push<void()> mineTowerCleared{801705};
inline constexpr Push<void()> abroadFailed{801707};
inline constexpr Push<void()> abroadCleared{801708};
