#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <string>
#include <vector>

// One attack, as the scene plays it.
struct ThingAttackVO {
    int32_t skillId = 0, skillLvl = 0;
    std::string skillName;
    int64_t attackId = 0;
    std::vector<int64_t> targets;
    Cell targetPoint, selfPostion;
    int32_t dir = 0;
    int32_t atimer = 0;    // milliseconds until it hits
    int32_t isFire = 0;    // speed of what flies to the target, 0 when nothing does
    bool isMulit = false;  // may hit several
    int32_t gongsha = 0;   // not 0 for a warrior's special blow
    bool isOver = false;   // what flew has hit, or was broken off
};
