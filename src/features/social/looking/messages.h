#pragma once
#include "gamedata/ItemRecord.h"
#include "net/Message.h"

// The hero of another player, whom the player looks at in the rankings. The fields are those that scripts know.
struct LookedAtHero {
    int64_t id = 0;
    std::string nickname;
    int32_t ny_zy = 0, gender = 0, ny_battleAbility = 0;  // class, gender and combat power
    int32_t lvl = 0, trangeLvl = 0;                       // level and rebirths
    int64_t familyId = 0;
    std::string familyName;  // the guild of the player; only sent if he has one
    std::vector<WornRecord> nyequptarr;

    template <class Stream> void body(Stream& s) {
        s(id, nickname, ny_zy, gender, ny_battleAbility, lvl, trangeLvl, familyId);
        if (familyId) s(familyName);
        s(nyequptarr);
    }
};

// Another player with his equipment, and all that the tips of this equipment show.
struct LookedAt {
    struct Gem {
        int32_t seq = 0, cid = 0;
    };
    struct Part {
        int32_t reglvl = 0, spirit = 0;  // the enhancement level of a part, and the level of its holy spirit
    };
    struct PartLevel {
        int32_t part = 0, level = 0;
    };
    struct PartValues {
        int32_t part = 0;  // in `infused`: the slot of the item
        std::vector<Washed> values;
    };

    int64_t id = 0;
    std::string nickname;
    int32_t faction = 0, gender = 0, zhandou = 0, lvl = 0, trangeLvl = 0;
    int64_t familyId = 0;
    std::string familyName;         // only sent if the player has a guild
    std::vector<int32_t> otherJop;  // all classes of the player; the first one is that with which he began
    std::vector<WornRecord> equips;
    std::vector<Gem> gems;
    std::vector<Part> parts;
    int32_t zhi[3][2] = {};           // for each class of an opponent: suppression and resistance
    std::vector<PartValues> washed;   // the additional attributes of each part
    std::vector<PartLevel> awakened;  // the awakening level of each part
    std::vector<PartValues> infused;  // the infused attributes of the item in each slot

    template <class Stream> void body(Stream& s) {
        s(id, nickname, faction, gender, zhandou, lvl, trangeLvl, familyId);
        if (familyId) s(familyName);
        s(otherJop, equips, gems, parts, zhi, washed, awakened, infused);
    }
};
inline constexpr Command<LookedAt(int64_t id)> lookAtPlayer{100241};
