#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <string>
#include <vector>

// An attack that is shown in the scene.
struct ThingAttackVO {
    int32_t skillId = 0, skillLvl = 0;
    std::string skillName;
    int64_t attackId = 0;
    std::vector<int64_t> targets;
    Cell targetPoint, selfPostion;
    int32_t dir = 0;
    int32_t atimer = 0;    // the milliseconds until it hits
    int32_t isFire = 0;    // the speed of the projectile; 0 without one
    bool isMulit = false;  // the skill can hit several targets
    int32_t gongsha = 0;   // not 0 for a special attack of a warrior
    bool isOver = false;   // the projectile has hit, or the attack was cancelled
};
