#pragma once
#include "gamedata/Scenes.h"
#include "net/Message.h"
#include "world/messages.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// The messages of battlegrounds, on which players of several servers fight, and of dungeons for teams. For both, the
// player signs up and waits until there are enough players. The `id` is always the number of the scene.
struct BattlegroundState {
    int32_t id = 0;
    int32_t awardnum = 0;             // the player's fights today that brought a reward
    int32_t state = 0;                // 1 while the player waits for a match
    int32_t jifen = 0;                // the player's points
    int32_t state2 = 0;               // 1 while the player can enter the running battle of the camps
    int32_t state3 = 0;               // 1 if the player takes part in the season
    std::array<int32_t, 3> numArr{};  // the number of players in each division of the season
};
struct BattlegroundMatch {
    int32_t state = 0;  // 1 while the player waits for a match, otherwise 0
    int32_t id = 0;
};
inline constexpr Command<BattlegroundMatch(int32_t id, int32_t wish)> joinBattleground{102250};

struct BattlegroundEntry {
    int32_t id = 0;
    int32_t reday_time = 0;  // the seconds until the fight begins
    int32_t start_time = 0;  // how many seconds the fight lasts; 0 if the server doesn't say it
};
struct BattleScore {
    int64_t id = 0;
    std::string name;
    int64_t jifen = 0;
};
struct BattleScores {
    std::vector<BattleScore> list;
    int32_t one = 0, two = 0;  // the points of both camps
    int32_t winState = 0;      // the number of the camp that has won, from 1 on; 0 until then
};
// The result of a fight. The meaning of its numbers depends on the battleground.
struct BattleResult {
    int32_t id = 0, first = 0, second = 0;
    int32_t third = 0;  // only in the season
    template <class Stream> void body(Stream& s) {
        s(id, first, second);
        if (id == Map_Saiji) s(third);
    }
};
struct TeamBattleResult {
    int32_t id = 0, win = 0;  // 1 for a victory, 2 for a defeat
    int32_t jifen = 0, teamNumber = 0, itemid = 0;
};

// A stone in the battle of the camps, and the camp that holds it: 0 or 1.
struct HeldNpc {
    int32_t npc = 0, camp = 0;
};
inline constexpr Command<std::vector<HeldNpc>(int32_t npc)> occupyCamp{102253};

struct ChestRecord {
    std::vector<int32_t> arr;  // the prizes that the player has drawn, by the ids of their items
    int32_t itemid = 0;        // the prize that he has drawn just now; 0 if the chest wasn't opened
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
    int64_t num = 0;    // the player's progress
    int32_t state = 0;  // 1 when he has claimed the reward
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
