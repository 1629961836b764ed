#pragma once
#include "gamedata/ThingData.h"

// The heroes who go with a character.

// What somebody is able to in a fight, in the order in which it always travels.
constexpr int32_t AnData::*fightValues[] = {
    &AnData::attmin,  &AnData::attmax, &AnData::magicmin,  &AnData::magicmax,  &AnData::daomin,    &AnData::daomax,
    &AnData::defmin,  &AnData::defmax, &AnData::magdefmin, &AnData::magdefmax, &AnData::mingzhong, &AnData::shanbi,
    &AnData::cirt,    &AnData::cirtlv, &AnData::renxing,   &AnData::gedang,    &AnData::fanshang,  &AnData::lucky,
    &AnData::shenyou, &AnData::shihun, &AnData::attadd,    &AnData::attmian,   &AnData::shensheng};

struct HeroSkill {
    int32_t id, state, lvl, exp;
};

struct HeroRecord : PetData {
    int32_t moshi = 0;  // 1: he strikes whom the player fights, 0: only who strikes him
    std::vector<HeroSkill> skills;

    template <class Stream> void body(Stream& s) {
        s(id, mxId, faction, lvl, gjstate, dietime, jmlvl, jmexp, moshi, hp, maxhp);
        for (auto value : fightValues) s(this->*value);
        s(hudun, maxhudun, skills);
    }
};

struct HeroList {  // 500622
    std::vector<HeroRecord> heroes;
    int32_t hrzhNum;  // times that they were called today
};

struct HeroSummary {  // 500687
    int32_t loginNum, hrwinid, hrwinlvl, hrwinexp;
    int32_t shen1, shen2, shen3, shen4;    // artifacts that they hold
    int32_t fashion1, fashion2, fashion3;  // of each class
    int32_t hejiSkill;                     // that the player uses together with them
};

struct HeroWing {  // 500620
    int32_t id, level, lucky;
    int32_t isRisen;  // a level was gained
};
