#pragma once
#include "gamedata/Scenes.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Battlegrounds of several servers, and dungeons for teams, which wait for players in the same way. Each is called by
// its scene.
struct BattlegroundState {  // 502265
    int32_t id = 0;
    int32_t awardnum = 0;  // fights that were rewarded today
    int32_t state = 0;     // 1 while he waits for a fight
    int32_t jifen = 0;
    int32_t state2 = 0;               // the battle of the camps runs
    int32_t state3 = 0;               // he takes part in the season
    std::array<int32_t, 3> numArr{};  // who takes part in each division of the season
};
struct BattlegroundMatch {  // 502250: whether he waits for others
    int32_t state = 0, id = 0;
};
struct BattlegroundEntry {  // 502251: seconds until the fight, and of it
    int32_t id = 0, reday_time = 0, start_time = 0;
};
struct BattlegroundLeave {  // 502254
    enum Reason : int32_t { Left, Ended, Dropped };
    int32_t unused = 0, reason = 0;
};

struct BattleScore {
    int64_t id = 0;
    std::string name;
    int64_t jifen = 0;
};
struct BattleScores {  // 801115
    std::vector<BattleScore> list;
    int32_t one = 0, two = 0;  // of the camps
    int32_t winState = 0;
};
struct BattleResult {  // 801117: what they mean depends on the battleground
    int32_t id = 0, first = 0, second = 0;
    int32_t third = 0;  // only of the season
    template <class Stream> void body(Stream& s) {
        s(id, first, second);
        if (id == Map_Saiji) s(third);
    }
};
struct TeamBattleResult {     // 801114
    int32_t id = 0, win = 0;  // 1 for a victory, 2 for a defeat
    int32_t jifen = 0, teamNumber = 0, itemid = 0;
};

struct HeldNpc {                // 502253, a list of them
    int32_t npc = 0, camp = 0;  // from 0
};

struct ChestRecord {  // 502262: items of the catalogue that were drawn, and the one that was drawn just now
    std::vector<int32_t> arr;
    int32_t itemid = 0;
};

struct RankingOf {  // 102252
    int32_t id = 0, division = 0;
    template <class S> void body(S& s) {
        s(id);
        if (id == Map_Saiji) s(division);
    }
};
struct BattleRanked {
    int64_t id = 0;
    std::string name;
    int64_t jifen = 0;
    int32_t job = 0;
};
struct OwnPlace {
    int64_t jifen = 0;
    int32_t index = 0;  // from 1
};
struct BattleRanking {  // 502252
    int32_t mapid = 0;
    std::vector<BattleRanked> rows;
    OwnPlace own;
};

struct DuelTask {
    int32_t id = 0;
    int64_t num = 0;
    int32_t state = 0;  // 1 when its reward was taken
};
struct DuelTasks {  // 502607
    std::vector<DuelTask> tasks;
    int32_t best = 0;  // the highest points that the player has ever had
};
