#pragma once
#include "net/Message.h"

#include <cstdint>

// What the server tells of the day and of the world, and no single feature owns.

struct TaskState {
    int32_t id = 0, state = 0;
    int32_t value = 0, total = 0;
};
inline constexpr Command<std::vector<TaskState>()> listTasks{100905};

struct EliteMonster {
    int32_t mid = 0, mstate = 0;
    int32_t refie = 0;  // seconds until it is there again, 0 while it lives; the time of day, such as 1930
};

struct Elites {
    int32_t scene = 0;
    std::vector<EliteMonster> monsters;
};
inline constexpr Command<Elites(int32_t id)> listElites{100131};

struct Bounty {
    int32_t id = 0, type = 0;
};
struct BountyBoard {
    int32_t free = 0, bought = 0;  // new offers that the player still has for nothing, and those that he has paid for
    int32_t done = 0;
    std::vector<Bounty> bounties;
};

struct Escort {
    int32_t taskID = 0, surplusChargeDartNum = 0, refreshNum = 0, taskType = 0;
};
inline constexpr Command<Escort(int32_t type)> beginEscort{100931};

struct Invincibility {
    enum State { Begins, Ends, Fails };
    int32_t state = Begins, seconds = 0;  // left, when it begins
    template <class S> void body(S& s) {
        s(state);
        if (state == Begins) s(seconds);
    }
};
inline constexpr Push<void(Invincibility)> invincibilityBegan{801112};

inline constexpr Command<void(int32_t mode)> setFightMode{100206};
inline constexpr Command<int32_t(int32_t faction)> switchClass{100210};
inline constexpr Push<void(int32_t isThere, int32_t rate)> worshipRateChanged{800281};
inline constexpr Push<void()> plantGathered{800604};
inline constexpr Push<void(int32_t flag)> battleFlagChanged{801106};
