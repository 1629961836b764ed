#include "features/companions/tiers/Tiers.h"

#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/rowIds.h"
#include "screens/widgets/Needed.h"

namespace {

constexpr int32_t unlocking = 34;  // the row of "fight_sundry" that says which tier opens a part

}  // namespace

const Tiers Tiers::mounts{52, 63, 10030, "mounts", "lucky"};
const Tiers Tiers::wings{14, 54, 10014, "wing_level", "show_lucky"};

std::vector<int32_t> Tiers::ids() const { return rowIds(table(levels)); }

int32_t Tiers::own() const {
    if (this == &mounts) return session<GameStatic>().mcid;
    auto worn = wornAt(part);
    return worn ? worn->cid : 0;
}
const Value& Tiers::levelOf(int32_t id) const { return table(levels)[id]; }
int Tiers::tierOf(int32_t id) { return table("item")[id].i("equip_lvl"); }

bool Tiers::canBegin() const { return !own() && session<JionPanel>().isReady(goal); }
bool Tiers::canTrain() const { return own() && !isTop() && Needed(levelOf(own())).isThere(); }

int Tiers::tierFor(int32_t gearPart) { return table("fight_sundry")[unlocking][gearPart].i(); }

Value Tiers::property(int32_t id) const {
    const Value& plain = table("item")[id]["property"];
    if (this != &mounts) return plain;
    int32_t more = 0;
    for (int32_t i = 0; i < gearParts; ++i)
        if (auto gear = wornAt(firstGear + i)) more += table("item")[gear->cid].i("base_rate");
    return more ? MoreUtil::times(plain, 1 + more / 100.) : plain;
}
