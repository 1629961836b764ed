/*
 * Answers questions about the player's mount and wings from two constant descriptions and the game
 * tables. The code tells mounts from wings by comparing addresses with `mounts`, so a copy of that
 * constant would be treated as wings.
 */
#include "features/companions/tiers/Tiers.h"

#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/rowIds.h"
#include "screens/widgets/Needed.h"

const Tiers Tiers::mounts{.part = 52, .firstGear = 63, .goal = 10030, .levels = "mounts", .lucky = "lucky"};
const Tiers Tiers::wings{.part = 14, .firstGear = 54, .goal = 10014, .levels = "wing_level", .lucky = "show_lucky"};

std::vector<int32_t> Tiers::ids() const { return rowIds(table(levels)); }

// The mount's id comes from GameStatic, while the wings are looked up as a worn item.
int32_t Tiers::own() const {
    if (this == &mounts) return session<GameStatic>().mcid;
    auto worn = wornAt(part);
    return worn ? worn->cid : 0;
}
const Value& Tiers::levelOf(int32_t id) const { return table(levels)[id]; }
int Tiers::tierOf(int32_t id) { return table("item")[id].i("equip_lvl"); }

bool Tiers::canBegin() const { return !own() && session<JionPanel>().isReady(goal); }
bool Tiers::canTrain() const { return own() && !isTop() && Needed(levelOf(own())).isThere(); }

int Tiers::tierFor(int32_t gearPart) {
    constexpr int32_t tiersOfGearParts = 34;
    return table("fight_sundry")[tiersOfGearParts][gearPart].i();
}

// The rates of a mount's gear are added up before they are applied once: pieces with 5 and 10
// multiply the attributes by 1.15. Wings return the table's value unchanged.
Value Tiers::property(int32_t id) const {
    const Value& property = table("item")[id]["property"];
    if (this != &mounts) return property;
    int32_t percentFromGear = 0;
    for (int32_t i = 0; i < gearParts; ++i) {
        auto gear = wornAt(firstGear + i);
        if (gear) percentFromGear += table("item")[gear->cid].i("base_rate");
    }
    return percentFromGear ? MoreUtil::times(property, 1 + percentFromGear / 100.) : property;
}
