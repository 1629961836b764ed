#pragma once
#include "gamedata/ItemRecord.h"
#include "net/Message.h"

struct LookedAtHero {
    int64_t id = 0;
    std::string nickname;
    int32_t ny_zy = 0, gender = 0, ny_battleAbility = 0, lvl = 0, trangeLvl = 0;
    int64_t familyId = 0;
    std::string familyName;  // only where there is a family
    std::vector<WornRecord> nyequptarr;

    template <class Stream> void body(Stream& s) {
        s(id, nickname, ny_zy, gender, ny_battleAbility, lvl, trangeLvl, familyId);
        if (familyId) s(familyName);
        s(nyequptarr);
    }
};

struct LookedAt {
    struct Gem {
        int32_t seq = 0, cid = 0;
    };
    struct Part {
        int32_t reglvl = 0, spirit = 0;
    };
    struct PartLevel {
        int32_t part = 0, level = 0;
    };
    struct PartValues {
        int32_t part = 0;  // or the slot
        std::vector<Washed> values;
    };

    int64_t id = 0;
    std::string nickname;
    int32_t faction = 0, gender = 0, zhandou = 0, lvl = 0, trangeLvl = 0;
    int64_t familyId = 0;
    std::string familyName;  // only where there is a family
    std::vector<int32_t> otherJop;
    std::vector<WornRecord> equips;
    std::vector<Gem> gems;
    std::vector<Part> parts;
    int32_t zhi[3][2] = {};  // against each class: suppression and resistance
    std::vector<PartValues> washed;
    std::vector<PartLevel> awakened;
    std::vector<PartValues> infused;

    template <class Stream> void body(Stream& s) {
        s(id, nickname, faction, gender, zhandou, lvl, trangeLvl, familyId);
        if (familyId) s(familyName);
        s(otherJop, equips, gems, parts, zhi, washed, awakened, infused);
    }
};
inline constexpr Command<LookedAt(int64_t id)> lookAtPlayer{100241};
