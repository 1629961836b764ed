#pragma once
#include "gamedata/Scenes.h"
#include "net/Message.h"
#include "world/notices/messages.h"

#include <cstdint>
#include <string>
#include <vector>

struct DungeonId {
    int32_t id = 0;
    int32_t type = 0;  // always 0
};
inline constexpr Command<DungeonId(int32_t id, int32_t count)> buyDungeonRuns{102120};

// The player's record in a dungeon today, such as how often he has finished it. The fields are explained in DupInfoVo.
struct DungeonRecord {
    int32_t id = 0, completenum = 0, buynum = 0, isfirst = 0, clbuy = 0;
};
struct DungeonState {
    int32_t id = 0, completenum = 0, buynum = 0, ishave = 0, isfirst = 0;
    int32_t isJingyan = 0, isDaoju = 0;  // only for the seal of the demons

    template <class Stream> void body(Stream& s) {
        s(id, completenum, buynum, ishave, isfirst);
        if (id == MAP_FENGMO) s(isJingyan, isDaoju);
    }
};
struct DungeonTargets {  // how many enemies there are
    int32_t monsters = 0, bosses = 0;
};
// The state of the dungeon with the guild's boss. It follows the targets in the same message.
struct GuildBoss {
    int32_t time = 0;  // the seconds that are left
    int32_t num = 0;   // how many bosses are alive
};
// The present wave in the guild's defence, the number of all waves, and the seconds that are left.
struct GuildWave {
    int32_t curr = 0, max = 10, time = 0;
};
inline constexpr Push<void(GuildWave)> newGuildWave{801019};

struct DungeonCount {  // how often the player has finished a part of the ruins today
    int32_t id = 0, completenum = 0;
};
struct RuinsFind {  // an item that a player has got in the ruins
    std::string name;
    int32_t itemid = 0, mapid = 0;
};
struct MinedGoods {
    int32_t item = 0, num = 0;
};
struct Miner {
    int32_t lvl = 0;  // 0 if the player has no miner
    int32_t hezuichu = 0;
    int32_t time = 0;  // when the miner began to dig, in seconds since 1970; 0 while he is idle
    std::vector<MinedGoods> goods;
};
inline constexpr Command<Miner(int32_t)> askMine{102311};

// Asks for the places `from` to `to` of the ranking of the demon tower. The first place is 1.
struct AbroadRankingAsk {
    int32_t type = 0, from = 0, to = 0;

    void turn(int page, int rows) {
        from = (page - 1) * rows + 1;
        to = page * rows;
    }
    bool operator==(const AbroadRankingAsk&) const = default;
};
struct AbroadRanked {
    int32_t index = 0;
    int64_t id = 0;  // the role; 0 for a place that nobody has
    std::string name, familyName;
    int32_t faction = 0;  // his class
    int32_t value = 0;    // the highest floor that he has finished
};
struct AbroadRanking {
    int32_t total = 0;  // the length of the whole ranking
    std::vector<AbroadRanked> rows;
    int32_t own = 0;  // the player's own place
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
// The client ignores these two messages.
inline constexpr Push<void(int32_t)> guildGuardsChanged{801020}, guildGuardLifeChanged{801023};
inline constexpr Push<void()> mineTowerFailed{801702};
inline constexpr Push<void()> mineTowerCleared{801705};
inline constexpr Push<void()> abroadFailed{801707};
inline constexpr Push<void()> abroadCleared{801708};
