#pragma once
#include <cstdint>
#include <vector>

struct Liveness {  // 502955
    struct Count {
        int32_t id, count;
    };
    enum Chest { Locked, Claimable, Opened };

    int32_t huoyue, bought;     // points of today
    std::vector<Count> tasks;   // how often; -1: done
    std::vector<Count> chests;  // by their index
};

struct WeekState {  // 502507
    struct Task {
        int32_t index;
        int64_t wnum;  // how often; negative: done
    };
    struct Step {
        int32_t wnum, state;  // the step of the award; 0: it can be claimed
    };
    struct Tasks {
        int32_t entry;
        std::vector<Task> tasks;
    };
    struct Awards {
        int32_t entry;
        std::vector<Step> steps;  // without those that are out of reach
    };
    std::vector<Tasks> list;
    std::vector<Awards> awardList;
};

struct PassState {  // 501136
    int64_t exp;
    int32_t opstate;                    // above 0 the second award of each level can be taken as well
    std::vector<int32_t> yzarr, cqarr;  // levels, from 0, whose first and second award is taken
    int32_t buynum;                     // how often levels were bought
};
struct PassClaim {  // 101137
    enum Type : int32_t { Row, Second, Unlock, All };
    int32_t type, level;

    template <class S> void body(S& s) {
        s(type);
        if (type != Unlock && type != All) s(level);
    }
};
