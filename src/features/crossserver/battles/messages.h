#pragma once
#include "gamedata/Scenes.h"
#include "net/Message.h"
#include "world/messages.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Battlegrounds of several servers, and dungeons for teams, which wait for players in the same way. Each is called by
// its scene.
struct BattlegroundState {
    int32_t id = 0;
    int32_t awardnum = 0;  // fights that were rewarded today
    int32_t state = 0;     // 1 while he waits for a fight
    int32_t jifen = 0;
    int32_t state2 = 0;               // the battle of the camps runs
    int32_t state3 = 0;               // he takes part in the season
    std::array<int32_t, 3> numArr{};  // who takes part in each division of the season
};
struct BattlegroundMatch {  // whether he waits for others
    int32_t state = 0, id = 0;
};
inline constexpr Command<BattlegroundMatch(int32_t id, int32_t wish)> joinBattleground{102250};

struct BattlegroundEntry {  // seconds until the fight, and of it
    int32_t id = 0, reday_time = 0, start_time = 0;
};
struct BattleScore {
    int64_t id = 0;
    std::string name;
    int64_t jifen = 0;
};
struct BattleScores {
    std::vector<BattleScore> list;
    int32_t one = 0, two = 0;  // of the camps
    int32_t winState = 0;
};
struct BattleResult {  // what they mean depends on the battleground
    int32_t id = 0, first = 0, second = 0;
    int32_t third = 0;  // only of the season
    template <class Stream> void body(Stream& s) {
        s(id, first, second);
        if (id == Map_Saiji) s(third);
    }
};
struct TeamBattleResult {
    int32_t id = 0, win = 0;  // 1 for a victory, 2 for a defeat
    int32_t jifen = 0, teamNumber = 0, itemid = 0;
};

struct HeldNpc {
    int32_t npc = 0, camp = 0;  // from 0
};
inline constexpr Command<std::vector<HeldNpc>(int32_t npc)> occupyCamp{102253};

struct ChestRecord {  // items of the catalogue that were drawn, and the one that was drawn just now
    std::vector<int32_t> arr;
    int32_t itemid = 0;
};
inline constexpr Command<ChestRecord(int32_t opens)> openCampChest{102262};

struct RankingOf {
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
struct BattleRanking {
    int32_t mapid = 0;
    std::vector<BattleRanked> rows;
    OwnPlace own;
};

struct DuelTask {
    int32_t id = 0;
    int64_t num = 0;
    int32_t state = 0;  // 1 when its reward was taken
};
struct DuelTasks {
    std::vector<DuelTask> tasks;
    int32_t best = 0;  // the highest points that the player has ever had
};

inline constexpr Push<void(std::vector<CampOfRole>)> newCampScores{801108};
inline constexpr Push<void()> battlegroundNews{801116};
inline constexpr Push<void()> entryItemMissing{801119};
inline constexpr Push<void()> matchRefused{801120};
inline constexpr Push<void()> matchCancelled{801121};
inline constexpr Push<void(int32_t key)> matchKeyChanged{801122};
