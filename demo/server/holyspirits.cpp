// Holy spirits (圣灵): the player raises the level of a spirit at each of the eleven places where he wears equipment.
// The spirit makes the piece at its place stronger.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "features/character/holyspirit/messages.h"
#include "features/tooltips/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "screens/texts.h"

namespace holyspirits {

using namespace demo;

constexpr int32_t places = 11;

struct HolySpirits {
    static constexpr const char* saved = "holyspirits";
    std::vector<int32_t> levels = std::vector<int32_t>(places);
};

const Value& rowOf(int32_t level) { return table("shengling")["level"][level]; }

const OnCommand list(listHolySpirits, [](Role& role) { return role.get<HolySpirits>().levels; });

// Returns the level of the whole set: the lowest level of all places. The place of the medal doesn't count.
int32_t setLevel(const HolySpirits& spirits) {
    constexpr size_t medal = 9;
    int32_t lowest = spirits.levels[0];
    for (size_t place = 0; place < spirits.levels.size(); ++place)
        if (place != medal) lowest = std::min(lowest, spirits.levels[place]);
    return lowest;
}
// At some levels the set gives a skill, and the client celebrates that.
bool hasSetBonus(int32_t level) {
    return any(rowOf(1)["taozhuang_lvl"].items(), [=](const Value& bonusLevel) { return bonusLevel.i() == level; });
}

// The player pays for the next level at one place. Places are counted from 1.
const OnCommand raise(raiseHolySpirit, [](Role& role, int32_t place) {
    constexpr int32_t spiritSet = 3;
    auto& spirits = role.get<HolySpirits>();
    int32_t& level = placeIn(spirits.levels, int64_t{place} - 1, Texts::highestLevel);
    const Value& nextLevel = rowOf(level + 1);
    if (nextLevel.isNull()) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(nextLevel.i("sub_item"), nextLevel["sub_num"][place - 1].i());
    int32_t oldSetLevel = setLevel(spirits);
    ++level;
    int32_t newSetLevel = setLevel(spirits);
    if (newSetLevel != oldSetLevel && hasSetBonus(newSetLevel)) role.send(setCompleted, spiritSet, newSetLevel);
    return RaisedSpirit{place, level};
});

// Adds a part of the attributes of each worn piece, depending on the level at its place, and the skills of the set.
const OnProperty property([](Role& role) {
    Value sum;
    const auto& spirits = role.get<HolySpirits>();
    for (int32_t place = 1; place <= places; ++place) {
        int32_t level = spirits.levels[static_cast<size_t>(place - 1)];
        double share = rowOf(level)["add_rate"][place - 1].d() / 100;
        const ItemRecord* worn = role.get<Bag>().worn(place);
        if (!worn || share <= 0) continue;
        MoreUtil::addPro(sum, MoreUtil::times(table("item")[worn->cid]["property"], share));
    }
    const Value& set = rowOf(setLevel(spirits));
    std::vector<double> skills(Strength::count);
    addSkills(skills, set["skill_id"], set["skill_lvl"]);
    MoreUtil::addPro(sum, Value(std::vector<Value>(skills.begin(), skills.end())));
    return sum;
});

// Other players who look at the player see the levels.
const OnLook look([](Role& other, LookedAt& seen) {
    const auto& levels = other.get<HolySpirits>().levels;
    for (size_t i = 0; i < std::min(levels.size(), seen.parts.size()); ++i) seen.parts[i].spirit = levels[i];
});

}  // namespace holyspirits
