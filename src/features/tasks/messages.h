#pragma once
#include <cstdint>
#include <vector>

struct TaskPush {  // 800404
    enum Change : int32_t { Add = 1, Delete, Update };

    int32_t change = 0, id = 0, state = 0;
    int32_t value = 0, total = 0;

    template <class Stream> void body(Stream& s) {
        s(change, id, state);
        if (change != Delete) s(value, total);
    }
};

struct LoopState {  // 500920, a list
    int32_t npc = 0, task = 0, state = 0, done = 0;
};

struct LoopDone {  // 500921
    int32_t npc = 0, most = 0, done = 0, task = 0, state = 0;
};

struct SpecialRings {  // 500682: those that the player has, and the skill that rests
    int32_t count = 0;
    std::vector<int32_t> rings;
    int32_t skill = 0, seconds = 0;
};

struct DailyState {  // 501601
    int32_t task = 0, state = 0, done = 0, bought = 0;
};
