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

constexpr int32_t attributes = 5;

const Value& rowOf(int32_t attribute) { return table("yuanshen")[attribute + 1]; }

struct BeastSouls {
    static constexpr const char* saved = "beastsouls";
    std::vector<int32_t> values = std::vector<int32_t>(attributes);
};

const OnCommand list(Events::S_GetBeastSoulData, [](Role& role) { return role.get<BeastSouls>().values; });

// No more are eaten than help.
const OnCommand eat(Events::S_UseBeastKernel, [](Role& role, int32_t cid, int32_t count) {
    constexpr int32_t atLimit = -2222;
    int32_t rebirths = role.get<Player>().look.nhlvl;
    for (int32_t attribute = 0; attribute < attributes; ++attribute) {
        const Value& row = rowOf(attribute);
        for (int i = 0; i < static_cast<int>(row["item_id"].size()); ++i) {
            if (row["item_id"][i].i() != cid) continue;
            int32_t gain = row["rand_numbers"][i].i(), limit = row["max_shuxing"][rebirths].i(INT32_MAX);
            int32_t& value = role.get<BeastSouls>().values[static_cast<size_t>(attribute)];
            if (value >= limit) throw Refused{atLimit};
            int32_t used = std::clamp(count, 1, (limit - value + gain - 1) / gain);
            role.get<Bag>().spend(cid, used);
            value = std::min(limit, value + used * gain);
            return;
        }
    }
    throw Refused{Texts::itemIsMissing};
});

const OnProperty property([](Role& role) {
    std::vector<Value> sum(Strength::count);
    for (int32_t attribute = 0; attribute < attributes; ++attribute) {
        const Value& ids = rowOf(attribute)["shuxing_id"];
        int32_t own = ids.size() ? ids[ids.size() > 1 ? role.record.faction - 1 : 0].i() : ids.i();
        sum[static_cast<size_t>(own)] = role.get<BeastSouls>().values[static_cast<size_t>(attribute)];
    }
    return Value(sum);
});

// Strong beasts have one in them.
const OnDeed leaves([](Role& role, Deed deed, int32_t what, int32_t) {
    Player& player = role.get<Player>();
    if (deed != Deed::Killed || !table("robot")[what].i("boss") || !player.scene) return;
    const Value& kernels = rowOf(pick(attributes))["item_id"];
    dropItems(*player.scene, player.cell(), {dropped(kernels[pick(kernels.size())].i())}, role.record.id);
});

}  // namespace beastsouls
