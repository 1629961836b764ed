#pragma once
#include "net/Message.h"

#include <cstdint>

// Messages that belong to no single feature: tasks, elite monsters, bounties, escorts and the player's class.

struct TaskState {
    int32_t id = 0, state = 0;
    int32_t value = 0, total = 0;
};
inline constexpr Command<std::vector<TaskState>()> listTasks{100905};

// An elite monster (精英怪) or boss of a scene.
struct EliteMonster {
    int32_t mid = 0;     // its row in the table of monsters
    int32_t mstate = 0;  // 0 while it lives, otherwise the seconds until it appears again; in some scenes only a state
    int32_t refie = 0;   // the time of day when it appears, such as 1930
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
    int32_t free = 0;    // how often the player can still get new bounties for nothing
    int32_t bought = 0;  // how often he has paid for new ones
    int32_t done = 0;    // bounties that he has finished today
    std::vector<Bounty> bounties;
};

// The player's escort of a cart (押镖).
struct Escort {
    int32_t taskID = 0, surplusChargeDartNum = 0, refreshNum = 0, taskType = 0;
};
inline constexpr Command<Escort(int32_t type)> beginEscort{100931};

// The time in which nothing can hurt the player has begun or ended.
struct Invincibility {
    enum State { Begins, Ends, Fails };
    int32_t state = Begins;
    int32_t seconds = 0;  // only sent with Begins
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
