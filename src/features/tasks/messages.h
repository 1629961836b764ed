#pragma once
#include "features/social/rankings/messages.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

// Adds, removes or updates one task of the player.
struct TaskPush {
    enum Change : int32_t { Add = 1, Delete, Update };

    int32_t change = 0, id = 0, state = 0;  // a Change, the task, and its TaskTrackItemVO::State
    int32_t value = 0, total = 0;           // the progress, such as 3 of 10 monsters. Not sent for a removed task

    template <class Stream> void body(Stream& s) {
        s(change, id, state);
        if (change != Delete) s(value, total);
    }
};
inline constexpr Push<void(TaskPush)> tasksChanged{800404};

// The player's progress with an NPC who gives loop tasks: the present task with its state, and the number of tasks that
// the player has done today.
struct LoopState {
    int32_t npc = 0, task = 0, state = 0, done = 0;
};

// The player's progress with an NPC after he has paid to finish a loop task at once: `done` is the number of tasks that
// he has done today, `most` the number that the NPC gives in a day, and `task` his present task with its state.
struct LoopDone {
    int32_t npc = 0, most = 0, done = 0, task = 0, state = 0;
};

// The special rings (特戒) of the player.
struct SpecialRings {
    int32_t count = 0;
    std::vector<int32_t> rings;
    int32_t skill = 0;    // the skill of the rings that the player has used last
    int32_t seconds = 0;  // how long he must wait until he can use it again
};
inline constexpr Push<void(SpecialRings)> specialRingsChanged{500682};

// The present daily task with its state, the number of tasks done today, and the number that the player has bought.
struct DailyState {
    int32_t task = 0, state = 0, done = 0, bought = 0;
};
// Asks for the daily task. The client sends 0 after the login, and 1 later. The local server gives the same answer to
// both.
inline constexpr Command<DailyState(int32_t)> askDailyTasks{101601};

struct Admirers {
    int32_t left = 0;      // how many times the player may still worship others today
    int32_t received = 0;  // how many times others have worshipped the player
};
inline constexpr Command<Admirers()> countAdmirers{101822};

inline constexpr Command<void(int32_t)> buyPotions{100456};
inline constexpr Command<int32_t(int32_t id, int32_t part)> handInTask{100909};
// Replaces the pearl that the player wears by the next better one. The answer is the id of the new pearl.
inline constexpr Command<int32_t(int32_t pearl)> raisePearl{101118};
// Claims a multiple of a daily task's reward: twice as much if `times` is 0, three times as much if it is 1.
inline constexpr Command<void(int32_t task, int32_t times)> claimDailyTask{101602};
inline constexpr Command<void(int64_t id, int32_t)> worshipPlayer{101823};
inline constexpr Command<int32_t()> askCube{102212};
inline constexpr Command<void()> joinCube{102213};
inline constexpr Push<void(std::vector<TopPlayer>)> newTopPlayers{800909};
