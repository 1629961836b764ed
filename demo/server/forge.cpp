// The forge (锻造): the player enhances the parts on which he wears equipment, and makes his weapon luckier with oil.
#include "Asked.h"
#include "Bag.h"
#include "features/forge/enhancement/messages.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Server.h"

namespace forge {

using namespace demo;

constexpr int32_t topLevel = -1;
constexpr size_t partCount = 11;
constexpr int32_t weaponPart = 1, coins = 4;

// The levels belong to the parts, not to the pieces that are worn there. So they stay when the player changes a piece.
struct Places {
    static constexpr const char* saved = "places";
    std::vector<int32_t> levels = std::vector<int32_t>(partCount);
    int32_t tries = 0;  // all attempts to enhance a part or to use oil; this number decides which of them succeed
};

// Returns the levels of the player's parts if `owner` is 0. With 1 the client asks for those of his hero. Heroes have
// no levels on this server, so they are all 0.
const OnCommand list(listPartLevels, [](Role& role, int32_t owner) {
    PartLevels answer{owner, {}};
    for (int32_t level : role.get<Places>().levels) answer.parts.push_back({owner ? 0 : level, 0});
    return answer;
});

// Tries to raise the level of a part, for an item and coins. Every tenth attempt fails. At the highest level there is
// no price for a next one, and the command is refused.
const OnCommand enhance(enhancePart, [](Role& role, int32_t part, int32_t, int32_t) {
    Places& places = role.get<Places>();
    int32_t& level = placeIn(places.levels, int64_t{part} - 1, topLevel);  // throws Refused{} if there is no such part
    const Value& cost = table("part_refine")["rafine"][level + 1];
    if (cost.isNull()) throw Refused{topLevel};
    role.get<Bag>().spend({{cost.i("item_id"), cost.i("item_num")}, {coins, cost.i("copper")}});
    ++places.tries;
    bool succeeds = places.tries % 10 != 0;
    if (succeeds) {
        ++level;
        for (auto onWear : OnWear::all()) onWear(role);  // features that depend on the equipment are told
    }
    return Enhanced{succeeds, 0, part, level};
});

// How much luck the worn weapon can still get from oil. No more bottles than that are used up at once.
constexpr int32_t mostLuck = 9;
int64_t missingLuck(Role& role, const Value&) {
    constexpr int32_t noWeapon = -1306;
    const ItemRecord* weapon = role.get<Bag>().worn(weaponPart);
    if (!weapon) throw Refused{noWeapon};
    return mostLuck - weapon->lucky;
}
// How the next use of oil changes the luck. Good oil always adds 1. Of six uses of simple oil three add 1, two change
// nothing, and one takes 1 away.
int32_t nextLuckChange(Role& role, bool isGoodOil) {
    int32_t& tries = role.get<Places>().tries;
    ++tries;
    int32_t turn = tries % 6;
    if (isGoodOil || turn % 2 == 1) return 1;
    return turn ? 0 : -1;
}
// Uses `count` bottles of oil on the worn weapon, one after the other. The client is told the result of each.
const OnUse oil("lucky", missingLuck, [](Role& role, const Value& effect, int32_t count) {
    ItemRecord weapon = *role.get<Bag>().worn(weaponPart);
    bool isGoodOil = effect.i("value") == 1;
    for (; count > 0; --count) {
        int32_t change = nextLuckChange(role, isGoodOil);
        weapon.lucky = std::clamp(weapon.lucky + change, 0, mostLuck);
        role.send(weaponLuckChanged, weapon.lucky, change);
    }
    role.get<Bag>().change(weapon);
});

// Adds to `sum` the attributes that a part has at this level. The table has them for each attribute, class and level.
void addPart(std::vector<Value>& sum, const Role& role, int32_t part, int32_t level) {
    const Value& attributes = table("part_refine")["shuxing"][part]["property"];
    int32_t classIndex = role.record.faction - 1;
    for (size_t i = 0; i < std::min(sum.size(), attributes.size()); ++i)
        sum[i] = sum[i].d() + attributes.items()[i][classIndex][level - 1].d();
}
// The attributes that the player gets from the levels of the parts, and the luck of his weapon. A part counts only
// while a piece of equipment is worn there. If all parts have reached a certain level, there is a bonus.
const OnProperty property([](Role& role) {
    std::vector<Value> sum(Strength::count, 0);
    const auto& levels = role.get<Places>().levels;
    if (const ItemRecord* weapon = role.get<Bag>().worn(weaponPart)) sum[Strength::Luck] = weapon->lucky;
    for (int32_t part = 1; part <= static_cast<int32_t>(levels.size()); ++part) {
        int32_t level = levels[static_cast<size_t>(part - 1)];
        if (level && role.get<Bag>().worn(part)) addPart(sum, role, part, level);
    }
    Value total = sum;
    MoreUtil::addPro(total, LevelSuits::property(LevelSuits::Enhanced, levels));
    return total;
});

// Players who look at this player's equipment also see the levels of the parts.
const OnLook look([](Role& other, LookedAt& seen) {
    const auto& levels = other.get<Places>().levels;
    for (size_t i = 0; i < std::min(levels.size(), seen.parts.size()); ++i) seen.parts[i].reglvl = levels[i];
});

}  // namespace forge
