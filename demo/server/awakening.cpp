#include "Bag.h"
#include "base/maps.h"
#include "features/character/outfits/events.h"
#include "features/character/outfits/messages.h"
#include "features/forge/inheritance/messages.h"
#include "features/tooltips/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Operations.h"
#include "screens/texts.h"
#include "world/notices/events.h"

namespace awakening {

using namespace demo;

struct Awakening {
    static constexpr const char* saved = "awakening";
    std::map<int32_t, int32_t> levels;  // by part
};

// The set that all levels together make: its row, or 0.
int32_t setOf(Role& role) {
    std::vector<int32_t> levels;
    for (const auto& [part, level] : role.get<Awakening>().levels)
        if (const ItemRecord* worn = role.get<Bag>().worn(part))
            levels.push_back(std::min(level, table("item")[worn->cid].i("qilinglvl_max")));
    return LevelSuits::reached(LevelSuits::Awakened, levels);
}
const OnDress shines([](Role& role) { role.record.qilinglvl = setOf(role); });

const OnCommand list(Events::sendqiling_infodata, [](Role& role) {
    std::vector<AwakenedPart> parts;
    for (const auto& [part, level] : role.get<Awakening>().levels) parts.push_back({part, level});
    return parts;
});

const OnCommand rise(Events::s_qilinginfo, [](Role& role, int32_t part) {
    const ItemRecord* worn = role.get<Bag>().worn(part);
    if (!worn) throw Refused{Texts::highestLevel};
    int32_t level = role.get<Awakening>().levels[part];
    const Value& next = table("qiling")["level"][level + 1];
    if (next.isNull() || level >= table("item")[worn->cid].i("qilinglvl_max")) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    constexpr int32_t awakenedSet = 2;
    int32_t before = setOf(role);
    ++role.get<Awakening>().levels[part];
    role.get<Bag>().changeWorn();
    if (int32_t set = setOf(role); set != before) role.send(setCompleted, awakenedSet, set);
});

// A piece that was awakened further than its place hands that on.
const OnCommand inherit(inheritAwakening, [](Role& role, OwnSlot piece, int32_t part) {
    mustRun(role, ActivityVO::Inheritance);
    ItemRecord item = role.get<Bag>().at(piece.told);
    auto& levels = role.get<Awakening>().levels;
    if (table("item")[item.cid].i("part") != part || item.qlvl <= valueIn(levels, part))
        throw Refused{Texts::highestLevel};
    levels[part] = std::exchange(item.qlvl, 0);
    role.get<Bag>().keep(item);
    role.get<Bag>().changeWorn();
});

// What the worn pieces gain, and the set that all levels together make.
const OnProperty property([](Role& role) {
    Value sum = Value::list();
    for (const auto& [part, reached] : role.get<Awakening>().levels) {
        const ItemRecord* worn = role.get<Bag>().worn(part);
        if (!worn) continue;
        const Value& item = table("item")[worn->cid];
        int32_t level = std::min(reached, item.i("qilinglvl_max"));
        MoreUtil::addPro(sum, ItemUtil::awakened(item["property"], part, level));
    }
    const Value& set = table("qiling")["taozhuang"][setOf(role)];
    std::vector<double> skills(Strength::count);
    addSkills(skills, set["skill_id"], set["skill_level"]);
    MoreUtil::addPro(sum, set["property"]);
    MoreUtil::addPro(sum, Value(std::vector<Value>(skills.begin(), skills.end())));
    return sum;
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const auto& [part, level] : other.get<Awakening>().levels) seen.awakened.push_back({part, level});
});

}  // namespace awakening
