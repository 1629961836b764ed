#include "Asked.h"
#include "Bag.h"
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

constexpr int32_t places = 11, spiritSet = 3;

struct HolySpirits {
    static constexpr const char* saved = "holyspirits";
    std::vector<int32_t> levels = std::vector<int32_t>(places);
};

const Value& rowOf(int32_t level) { return table("shengling")["level"][level]; }

const OnCommand list(listHolySpirits, [](Role& role) { return role.get<HolySpirits>().levels; });

// The lowest level of all places; the medal has none.
int32_t setOf(const HolySpirits& own) {
    constexpr size_t medal = 9;
    int32_t lowest = own.levels[0];
    for (size_t i = 0; i < own.levels.size(); ++i)
        if (i != medal) lowest = std::min(lowest, own.levels[i]);
    return lowest;
}

const OnCommand rise(raiseHolySpirit, [](Role& role, int32_t place) {
    int32_t& level = placeIn(role.get<HolySpirits>().levels, int64_t{place} - 1, Texts::highestLevel);
    const Value& next = rowOf(level + 1);
    if (next.isNull()) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(next.i("sub_item"), next["sub_num"][place - 1].i());
    int32_t before = setOf(role.get<HolySpirits>());
    ++level;
    int32_t reached = setOf(role.get<HolySpirits>());
    auto steps = rowOf(1)["taozhuang_lvl"].items();
    bool isStep = std::ranges::any_of(steps, [=](const Value& step) { return step.i() == reached; });
    if (reached != before && isStep) role.send(setCompleted, spiritSet, reached);
    return RaisedSpirit{place, level};
});

// A share of what is worn there comes on top.
const OnProperty property([](Role& role) {
    Value all;
    const auto& levels = role.get<HolySpirits>().levels;
    for (int32_t place = 1; place <= places; ++place) {
        double share = rowOf(levels[static_cast<size_t>(place - 1)])["add_rate"][place - 1].d() / 100;
        const ItemRecord* worn = role.get<Bag>().worn(place);
        if (!worn || share <= 0) continue;
        MoreUtil::addPro(all, MoreUtil::times(table("item")[worn->cid]["property"], share));
    }
    const Value& set = rowOf(setOf(role.get<HolySpirits>()));
    std::vector<double> skills(Strength::count);
    addSkills(skills, set["skill_id"], set["skill_lvl"]);
    MoreUtil::addPro(all, Value(std::vector<Value>(skills.begin(), skills.end())));
    return all;
});

const OnLook look([](Role& other, LookedAt& seen) {
    const auto& levels = other.get<HolySpirits>().levels;
    for (size_t i = 0; i < std::min(levels.size(), seen.parts.size()); ++i) seen.parts[i].spirit = levels[i];
});

}  // namespace holyspirits
