#pragma once
#include "base/bytes.h"
#include "world/replication/messages.h"

// Fighting, and the skills that one fights with.

struct SkillLevel {  // 500207, of each skill that the player knows
    int32_t id, lvl, exp;
    int32_t cool;  // milliseconds until it can be used again
};

struct Hotkey {  // 500011 all of them, 100012 a new one; 1 to 12 are skills, four a class
    int32_t index, id;
};

struct AttackGo {  // 100103 a blow begins, 100104 it hits
    int32_t skillId;
    int8_t skillLvl;
    Place targetPoint, selfPostion;
    int8_t dir;
    ShortList<int64_t> targets;
};

struct OwnState {  // 800305, of the player himself; with a value of 0 it has ended
    int32_t id, value, value1, value2;
    int32_t left;  // seconds
};
struct StatesOf {  // 800306 and 800308: all that somebody is in now
    int64_t id;
    std::vector<OwnState> states;
};

struct Revived {  // 500107
    ScenePlace place;
    int64_t hp;
    int32_t mp, NeiGong;
};

struct BreakDone {
    int32_t condition;
    int64_t progress;  // -1 when it is fulfilled
};
struct BreakGroup {  // 502506, of each skill that has a secret book
    int32_t skill;
    std::vector<BreakDone> done;
};
