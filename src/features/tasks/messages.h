#pragma once
#include "features/social/rankings/messages.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct TaskPush {
    enum Change : int32_t { Add = 1, Delete, Update };

    int32_t change = 0, id = 0, state = 0;
    int32_t value = 0, total = 0;

    template <class Stream> void body(Stream& s) {
        s(change, id, state);
        if (change != Delete) s(value, total);
    }
};
inline constexpr Push<void(TaskPush)> tasksChanged{800404};

struct LoopState {
    int32_t npc = 0, task = 0, state = 0, done = 0;
};

struct LoopDone {
    int32_t npc = 0, most = 0, done = 0, task = 0, state = 0;
};

struct SpecialRings {  // those that the player has, and the skill that rests
    int32_t count = 0;
    std::vector<int32_t> rings;
    int32_t skill = 0, seconds = 0;
};
inline constexpr Push<void(SpecialRings)> specialRingsChanged{500682};

struct DailyState {
    int32_t task = 0, state = 0, done = 0, bought = 0;
};
inline constexpr Command<DailyState(int32_t)> askDailyTasks{101601};

struct Admirers {
    int32_t left = 0, received = 0;  // times that the player may still worship others today, and was worshipped himself
};
inline constexpr Command<Admirers()> countAdmirers{101822};

inline constexpr Command<void(int32_t)> buyPotions{100456};
inline constexpr Command<int32_t(int32_t id, int32_t part)> handInTask{100909};
inline constexpr Command<int32_t(int32_t pearl)> raiseVilla{101118};
inline constexpr Command<void(int32_t task, int32_t times)> claimDailyTask{101602};
inline constexpr Command<void(int64_t id, int32_t)> worshipPlayer{101823};
inline constexpr Command<int32_t()> askCube{102212};
inline constexpr Command<void()> joinCube{102213};
inline constexpr Push<void(std::vector<TopPlayer>)> newTopPlayers{800909};
