#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct Liveness {
    struct Count {
        int32_t id = 0, count = 0;
    };
    enum Chest { Locked, Claimable, Opened };

    int32_t huoyue = 0, bought = 0;  // points of today
    std::vector<Count> tasks;        // how often; -1: done
    std::vector<Count> chests;       // by their index
};
inline constexpr Command<Liveness()> askLiveness{102955};

struct WeekState {
    struct Task {
        int32_t index = 0;
        int64_t wnum = 0;  // how often; negative: done
    };
    struct Step {
        int32_t wnum = 0, state = 0;  // the step of the award; 0: it can be claimed
    };
    struct Tasks {
        int32_t entry = 0;
        std::vector<Task> tasks;
    };
    struct Awards {
        int32_t entry = 0;
        std::vector<Step> steps;  // without those that are out of reach
    };
    std::vector<Tasks> list;
    std::vector<Awards> awardList;
};
inline constexpr Command<WeekState()> listWeeklyChallenges{102507};

struct PassState {
    int64_t exp = 0;
    int32_t opstate = 0;                // above 0 the second award of each level can be taken as well
    std::vector<int32_t> yzarr, cqarr;  // levels, from 0, whose first and second award is taken
    int32_t buynum = 0;                 // how often levels were bought
};
inline constexpr Command<PassState()> askBattlePass{101136};

struct PassClaim {
    enum Type : int32_t { Row, Second, Unlock, All };
    int32_t type = 0, level = 0;

    template <class S> void body(S& s) {
        s(type);
        if (type != Unlock && type != All) s(level);
    }
};
inline constexpr Command<void(PassClaim)> claimFromPass{101137};

inline constexpr Command<void()> buyBattlePass{101140};
inline constexpr Command<void(int32_t challenge, int32_t step)> claimWeeklyStep{102508};
inline constexpr Command<void(int32_t challenge, int32_t task, std::vector<OwnSlot>)> handInForWeek{102509};
inline constexpr Push<void()> newWeeklyProgress{800912};
inline constexpr Push<void()> weeklyTaskDone{800913};
