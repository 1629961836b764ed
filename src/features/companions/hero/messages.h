#pragma once
#include "gamedata/fightValues.h"
#include "net/Message.h"

// Messages about the heroes (英雄), who accompany the player and fight for him.

struct HeroSkill {
    int32_t id = 0, state = 0, lvl = 0, exp = 0;
};

struct HeroRecord : PetData {
    // The way in which the hero fights: he only strikes back when he is attacked, or he attacks the player's target.
    enum Mode : int32_t { Defends, Attacks };
    int32_t moshi = Defends;
    std::vector<HeroSkill> skills;

    template <class Stream> void body(Stream& s) {
        s(id, mxId, faction, lvl, gjstate, dietime, jmlvl, jmexp, moshi, hp, maxhp);
        for (size_t i = 0; i < heroValues; ++i) s(this->*fightValues[i].value);
        s(hudun, maxhudun, skills);
    }
};

struct HeroList {
    std::vector<HeroRecord> heroes;
    int32_t hrzhNum = 0;  // how often the player has called them today
};

// The data that belongs to all heroes of the player together, such as their wings with the level and the blessing, and
// four artifacts.
struct HeroSummary {
    int32_t loginNum = 0, hrwinid = 0, hrwinlvl = 0, hrwinexp = 0;
    int32_t shen1 = 0, shen2 = 0, shen3 = 0, shen4 = 0;
    int32_t fashion1 = 0, fashion2 = 0, fashion3 = 0;  // the outfits of the three heroes, by their class
    int32_t hejiSkill = 0;                             // the combined skill that the player has chosen
};

// The wings of the heroes after a step of training.
struct HeroWing {
    int32_t id = 0, level = 0, lucky = 0;
    int32_t isRisen = 0;  // 1 if they have reached a new level
};

inline constexpr Command<int32_t()> trainHero{100806};
inline constexpr Push<void(int32_t level, int32_t exp)> heroRebirthChanged{500621};
inline constexpr Push<void(int32_t power)> heroPowerChanged{800126};
