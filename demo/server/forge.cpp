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
constexpr size_t places = 11;

struct Places {
    static constexpr const char* saved = "places";
    std::vector<int32_t> levels = std::vector<int32_t>(places);
    int32_t tries = 0;
};

const OnCommand list(listPartLevels, [](Role& role, int32_t owner) {
    PartLevels all{owner, {}};
    for (int32_t level : role.get<Places>().levels) all.parts.push_back({owner ? 0 : level, 0});
    return all;
});

// Nine of ten attempts succeed.
const OnCommand enhance(enhancePart, [](Role& role, int32_t part, int32_t, int32_t) {
    Places& worn = role.get<Places>();
    int32_t& level = placeIn(worn.levels, int64_t{part} - 1, topLevel);
    const Value& cost = table("part_refine")["rafine"][level + 1];
    Bag& bag = role.get<Bag>();
    if (cost.isNull()) throw Refused{topLevel};
    bag.spend({{cost.i("item_id"), cost.i("item_num")}, {4, cost.i("copper")}});
    bool succeeds = ++worn.tries % 10 != 0;
    level += succeeds;
    if (succeeds)
        for (auto run : OnWear::all()) run(role);
    return Enhanced{succeeds, 0, part, level};
});

// Oil makes the worn weapon luckier: the simple one every second time, and sometimes the opposite.
constexpr int32_t luckiest = 9;
int64_t lacksLuck(Role& role, const Value&) {
    constexpr int32_t noWeapon = -1306;
    const ItemRecord* weapon = role.get<Bag>().worn(1);
    if (!weapon) throw Refused{noWeapon};
    return luckiest - weapon->lucky;
}
const OnUse oil("lucky", lacksLuck, [](Role& role, const Value& effect, int32_t count) {
    ItemRecord worked = *role.get<Bag>().worn(1);
    int32_t& tries = role.get<Places>().tries;
    for (; count > 0; --count) {
        int32_t turn = ++tries % 6, outcome = effect.i("value") == 1 || turn % 2 ? 1 : turn ? 0 : -1;
        worked.lucky = std::clamp(worked.lucky + outcome, 0, luckiest);
        role.send(weaponLuckChanged, worked.lucky, outcome);
    }
    role.get<Bag>().change(worked);
});

// A place helps only while something is worn there. The weapon has the luck that oil has brought.
const OnProperty property([](Role& role) {
    std::vector<Value> sum(Strength::count, 0);
    const auto& levels = role.get<Places>().levels;
    if (const ItemRecord* weapon = role.get<Bag>().worn(1)) sum[Strength::Luck] = weapon->lucky;
    for (size_t i = 0; i < levels.size(); ++i) {
        if (!levels[i] || !role.get<Bag>().worn(static_cast<int32_t>(i) + 1)) continue;
        const Value& all = table("part_refine")["shuxing"][static_cast<int64_t>(i) + 1]["property"];
        for (size_t j = 0; j < std::min(sum.size(), all.size()); ++j)
            sum[j] = sum[j].d() + all.items()[j][role.record.faction - 1][levels[i] - 1].d();
    }
    Value all = sum;
    MoreUtil::addPro(all, LevelSuits::property(LevelSuits::Enhanced, levels));
    return all;
});

const OnLook look([](Role& other, LookedAt& seen) {
    const auto& levels = other.get<Places>().levels;
    for (size_t i = 0; i < std::min(levels.size(), seen.parts.size()); ++i) seen.parts[i].reglvl = levels[i];
});

}  // namespace forge
