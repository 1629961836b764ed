#pragma once
#include "base/bytes.h"
#include "world/replication/messages.h"

// Fighting, and the skills that one fights with.

struct SkillLevel {  // 500207, of each skill that the player knows
    int32_t id = 0, lvl = 0, exp = 0;
    int32_t cool = 0;  // milliseconds until it can be used again
};

struct Hotkey {  // 500011 all of them, 100012 a new one; 1 to 12 are skills, four a class
    int32_t index = 0, id = 0;
};

struct AttackGo {  // 100103 a blow begins, 100104 it hits
    int32_t skillId = 0;
    int8_t skillLvl = 0;
    Place targetPoint, selfPostion;
    int8_t dir = 0;
    ShortList<int64_t> targets;
};

struct OwnState {  // 800305, of the player himself; with a value of 0 it has ended
    int32_t id = 0, value = 0, value1 = 0, value2 = 0;
    int32_t left = 0;  // seconds
};
struct StatesOf {  // 800306 and 800308: all that somebody is in now
    int64_t id = 0;
    std::vector<OwnState> states;
};

struct Revived {  // 500107
    ScenePlace place;
    int64_t hp = 0;
    int32_t mp = 0, NeiGong = 0;
};

struct BreakDone {
    int32_t condition = 0;
    int64_t progress = 0;  // -1 when it is fulfilled
};
struct BreakGroup {  // 502506, of each skill that has a secret book
    int32_t skill = 0;
    std::vector<BreakDone> done;
};
