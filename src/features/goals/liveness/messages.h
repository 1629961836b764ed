#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The player's liveness (活跃度): he gets points for the tasks of the day, and can open a chest when he has enough of
// them.
struct Liveness {
    struct Count {
        int32_t id = 0, count = 0;
    };
    enum Chest { Locked, Claimable, Opened };

    int32_t huoyue = 0, bought = 0;  // today's points, and how many of them the player has bought
    std::vector<Count> tasks;        // how often each task was done today; -1 if it is finished
    std::vector<Count> chests;       // the index and the state of each chest
};
inline constexpr Command<Liveness()> askLiveness{102955};

// The player's progress with the challenges of the week. An `entry` is the index of a challenge.
struct WeekState {
    struct Task {
        int32_t index = 0;
        int64_t wnum = 0;  // how often the task was done; negative if it is finished
    };
    // The player can take the reward of a challenge several times. Each step needs a larger number of finished tasks.
    struct Step {
        int32_t wnum = 0;   // the number of finished tasks that the step needs
        int32_t state = 0;  // 0 if the reward can be taken
    };
    struct Tasks {
        int32_t entry = 0;
        std::vector<Task> tasks;
    };
    struct Awards {
        int32_t entry = 0;
        std::vector<Step> steps;  // only the steps that the player has reached
    };
    std::vector<Tasks> list;
    std::vector<Awards> awardList;
};
inline constexpr Command<WeekState()> listWeeklyChallenges{102507};

// The player's battle pass (战令).
struct PassState {
    int64_t exp = 0;
    int32_t opstate = 0;                // above 0 the player can also take the second reward of each level
    std::vector<int32_t> yzarr, cqarr;  // the levels whose first and second reward he has taken; the first level is 0
    int32_t buynum = 0;                 // how often he has bought levels
};
inline constexpr Command<PassState()> askBattlePass{101136};

// Claims the rewards of one level, or of all levels that the player has reached.
struct PassClaim {
    // Row claims both rewards of a level, Second only the second one. Unlock gives access to the second rewards.
    enum Type : int32_t { Row, Second, Unlock, All };
    int32_t type = 0, level = 0;

    template <class S> void body(S& s) {
        s(type);
        if (type != Unlock && type != All) s(level);
    }
};
inline constexpr Command<void(PassClaim)> claimFromPass{101137};

inline constexpr Command<void()> buyBattlePass{101140};  // buys levels of the battle pass
inline constexpr Command<void(int32_t challenge, int32_t step)> claimWeeklyStep{102508};
// Hands in pieces of equipment for a task of the week. The player doesn't get them back.
inline constexpr Command<void(int32_t challenge, int32_t task, std::vector<OwnSlot>)> handInForWeek{102509};
inline constexpr Push<void()> newWeeklyProgress{800912};
inline constexpr Push<void()> weeklyTaskDone{800913};
