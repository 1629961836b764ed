// The awakening of equipment (启灵): each part of the equipment has a level, which makes the piece that is worn there
// stronger. Levels of several parts together complete a set, which brings more attributes.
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
    std::map<int32_t, int32_t> levels;  // by part of the equipment
};

// The highest awakening level that this piece of equipment can use. The player raises the level of a part of his
// equipment, such as the helmet, and keeps it when he puts on another piece there. If the level is higher than the
// piece allows, only the allowed level counts.
int32_t highestLevelOf(const ItemRecord& item) { return table("item")[item.cid].i("qilinglvl_max"); }

// Returns the number of the set bonus that the player gets for the awakening levels of all pieces that he wears, or 0
// if they are too low for a bonus.
int32_t setOf(Role& role) {
    std::vector<int32_t> levels;
    for (const auto& [part, level] : role.get<Awakening>().levels)
        if (const ItemRecord* worn = role.get<Bag>().worn(part))
            levels.push_back(std::min(level, highestLevelOf(*worn)));
    return LevelSuits::reached(LevelSuits::Awakened, levels);
}
const OnDress showSet([](Role& role) { role.record.qilinglvl = setOf(role); });

const OnCommand list(Events::sendqiling_infodata, [](Role& role) {
    std::vector<AwakenedPart> parts;
    for (const auto& [part, level] : role.get<Awakening>().levels) parts.push_back({part, level});
    return parts;
});

// Raises the level of a part by one. The piece that is worn there limits the level.
const OnCommand raise(Events::s_qilinginfo, [](Role& role, int32_t part) {
    constexpr int32_t awakenedSet = 2;  // the kind of set in the message
    const ItemRecord* worn = role.get<Bag>().worn(part);
    if (!worn) throw Refused{Texts::highestLevel};
    int32_t level = role.get<Awakening>().levels[part];
    const Value& nextLevel = table("qiling")["level"][level + 1];
    if (nextLevel.isNull() || level >= highestLevelOf(*worn)) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(nextLevel.i("sub_item"), nextLevel.i("sub_num"));
    int32_t setBefore = setOf(role);
    ++role.get<Awakening>().levels[part];
    role.get<Bag>().changeWorn();
    int32_t set = setOf(role);
    if (set != setBefore) role.send(setCompleted, awakenedSet, set);
});

// Moves the awakening level of a piece to the part where it is worn, if the level of the part is lower.
const OnCommand inherit(inheritAwakening, [](Role& role, OwnSlot piece, int32_t part) {
    mustRun(role, ActivityVO::Inheritance);
    ItemRecord item = role.get<Bag>().at(piece.told);
    auto& levels = role.get<Awakening>().levels;
    bool isOfPart = table("item")[item.cid].i("part") == part;
    if (!isOfPart || item.qlvl <= valueIn(levels, part)) throw Refused{Texts::highestLevel};
    levels[part] = item.qlvl;
    item.qlvl = 0;
    role.get<Bag>().keep(item);
    role.get<Bag>().changeWorn();
});

// The attributes that the awakened pieces and their set add to the character.
const OnProperty property([](Role& role) {
    Value sum = Value::list();
    for (const auto& [part, partLevel] : role.get<Awakening>().levels) {
        const ItemRecord* worn = role.get<Bag>().worn(part);
        if (!worn) continue;
        int32_t level = std::min(partLevel, highestLevelOf(*worn));
        MoreUtil::addPro(sum, ItemUtil::awakened(table("item")[worn->cid]["property"], part, level));
    }
    const Value& set = table("qiling")["taozhuang"][setOf(role)];
    std::vector<double> attributesOfSkills(Strength::count);
    addSkills(attributesOfSkills, set["skill_id"], set["skill_level"]);
    MoreUtil::addPro(sum, set["property"]);
    MoreUtil::addPro(sum, Value(std::vector<Value>(attributesOfSkills.begin(), attributesOfSkills.end())));
    return sum;
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const auto& [part, level] : other.get<Awakening>().levels) seen.awakened.push_back({part, level});
});

}  // namespace awakening
