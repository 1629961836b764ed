// The souls of beasts (元神): bosses drop items that are called kernels. The player uses them up to raise his
// attributes permanently.
#include "Bag.h"
#include "Deeds.h"
#include "Drop.h"
#include "features/forge/beastsoul/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"

namespace beastsouls {

using namespace demo;

constexpr int32_t attributeCount = 5;

// The row of the table for one of the five attributes, which are counted from 0.
const Value& rowOf(int32_t attribute) { return table("yuanshen")[attribute + 1]; }

struct BeastSouls {
    static constexpr const char* saved = "beastsouls";
    std::vector<int32_t> values =
        std::vector<int32_t>(attributeCount);  // what the kernels have added to each attribute
};

const OnCommand list(Events::S_GetBeastSoulData, [](Role& role) { return role.get<BeastSouls>().values; });

// The effect of a kernel, an item that bosses drop. The player uses it up to raise one of his attributes. `attribute`
// is the index of this attribute, and `gain` is how much it rises.
struct KernelEffect {
    int32_t attribute = 0, gain = 0;
};
// Returns the effect of the kernel with this item id. Other items are refused.
KernelEffect effectOf(int32_t cid) {
    for (int32_t attribute = 0; attribute < attributeCount; ++attribute) {
        const Value &kernels = rowOf(attribute)["item_id"], &gains = rowOf(attribute)["rand_numbers"];
        for (int i = 0; i < static_cast<int>(kernels.size()); ++i)
            if (kernels[i].i() == cid) return {attribute, gains[i].i()};
    }
    throw Refused{Texts::itemIsMissing};
}

// Uses up `count` kernels, which raise one of the player's attributes, but no more than the attribute needs to reach
// its limit. The limit rises with the player's rebirths.
const OnCommand useKernels(Events::S_UseBeastKernel, [](Role& role, int32_t cid, int32_t count) {
    auto [attribute, gain] = effectOf(cid);
    int32_t rebirths = role.get<Player>().look.nhlvl;
    int32_t limit = rowOf(attribute)["max_shuxing"][rebirths].i(INT32_MAX);
    int32_t& value = role.get<BeastSouls>().values[static_cast<size_t>(attribute)];
    if (value >= limit) throw Refused{Texts::conditionsNotMet};
    int32_t neededForLimit = (limit - value + gain - 1) / gain;  // rounded up
    int32_t used = std::clamp(count, 1, neededForLimit);
    role.get<Bag>().spend(cid, used);
    value = std::min(limit, value + used * gain);
});

// Returns what the kernels have added to the player's attributes. An attribute such as the attack has a separate id for
// each class. The others have one id for all classes.
const OnProperty property([](Role& role) {
    std::vector<Value> sum(Strength::count);
    for (int32_t attribute = 0; attribute < attributeCount; ++attribute) {
        const Value& ids = rowOf(attribute)["shuxing_id"];
        bool isByClass = ids.size() > 1;
        int32_t strengthId = ids[isByClass ? role.record.faction - 1 : 0].i();
        sum[static_cast<size_t>(strengthId)] = role.get<BeastSouls>().values[static_cast<size_t>(attribute)];
    }
    return Value(sum);
});

// Bosses drop a random kernel.
const OnDeed dropKernel([](Role& role, Deed deed, int32_t what, int32_t) {
    Player& player = role.get<Player>();
    bool isBoss = deed == Deed::Killed && table("robot")[what].i("boss");
    if (!isBoss || !player.scene) return;
    const Value& kernels = rowOf(pick(attributeCount))["item_id"];
    dropItems(*player.scene, player.cell(), {dropped(kernels[pick(kernels.size())].i())}, role.record.id);
});

}  // namespace beastsouls
