#pragma once
#include <cstdint>

// What the server tells of the day and of the world, and no single feature owns.

struct TaskState {  // 500905, a list
    int32_t id = 0, state = 0;
    int32_t value = 0, total = 0;
};

struct EliteMonster {  // 500131, a list of them behind a number; of which scene, only the question says
    int32_t mid = 0, mstate = 0;
    int32_t refie = 0;  // seconds until it is there again, 0 while it lives; the time of day, such as 1930
};

struct Bounty {  // 501700, a list of them behind three numbers
    int32_t id = 0, type = 0;
};

struct Escort {  // 500931
    int32_t taskID = 0, surplusChargeDartNum = 0, refreshNum = 0, taskType = 0;
};

struct Invincibility {  // 801112
    enum State { Begins, Ends, Fails };
    int32_t state = Begins, seconds = 0;  // left, when it begins
    template <class S> void body(S& s) {
        s(state);
        if (state == Begins) s(seconds);
    }
};
