#pragma once
#include "gamedata/fightValues.h"
#include "net/Message.h"

// The heroes who go with a character.

struct HeroSkill {
    int32_t id = 0, state = 0, lvl = 0, exp = 0;
};

struct HeroRecord : PetData {
    int32_t moshi = 0;  // 1: he strikes whom the player fights, 0: only who strikes him
    std::vector<HeroSkill> skills;

    template <class Stream> void body(Stream& s) {
        s(id, mxId, faction, lvl, gjstate, dietime, jmlvl, jmexp, moshi, hp, maxhp);
        for (size_t i = 0; i < heroValues; ++i) s(this->*fightValues[i].value);
        s(hudun, maxhudun, skills);
    }
};

struct HeroList {
    std::vector<HeroRecord> heroes;
    int32_t hrzhNum = 0;  // times that they were called today
};

struct HeroSummary {
    int32_t loginNum = 0, hrwinid = 0, hrwinlvl = 0, hrwinexp = 0;
    int32_t shen1 = 0, shen2 = 0, shen3 = 0, shen4 = 0;  // artifacts that they hold
    int32_t fashion1 = 0, fashion2 = 0, fashion3 = 0;    // of each class
    int32_t hejiSkill = 0;                               // that the player uses together with them
};

struct HeroWing {
    int32_t id = 0, level = 0, lucky = 0;
    int32_t isRisen = 0;  // a level was gained
};

inline constexpr Command<int32_t()> trainHero{100806};
inline constexpr Push<void(int32_t level, int32_t exp)> heroRebirthChanged{500621};
inline constexpr Push<void(int32_t power)> heroPowerChanged{800126};
