#include "Bag.h"
#include "Deeds.h"
#include "features/character/rebirth/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Rebirths.h"
#include "Scene.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace rebirth {

using namespace demo;

constexpr int32_t rebirthChanged = 30;  // what the push valuesChanged is about
constexpr int32_t notYet = -2222, usedUp = -3807, pill = 210204001, levelsDown = 5, exchanges = 3;

const Value& rowOf(Role& role) { return table("transmigration")["data_base"][role.get<Rebirths>().level]; }

// His own client counts along; the others see it beside his name.
void tell(Role& role) {
    const Rebirths& rebirths = role.get<Rebirths>();
    Player& player = role.get<Player>();
    player.look.nhlvl = rebirths.level;
    player.tell(valuesChanged, role.record.id, rebirthChanged, 0, 0, 0, rebirths.level, rebirths.exchanged);
}

const OnDeed comes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned && role.get<Rebirths>().level + role.get<Rebirths>().exchanged) tell(role);
});

const OnCommand rise(beReborn, [](Role& role) {
    const Value& row = rowOf(role);
    int32_t item = row.i("cultivation");
    if (!item || role.record.lvl < row.i("level")) throw Refused{notYet};
    role.get<Bag>().spend(item, row.i("item_num"));
    int32_t level = ++role.get<Rebirths>().level;
    tell(role);
    did(role, Deed::Reached, role.record.lvl);  // what asks for a level may ask for a rebirth
    return level;
});

const OnCommand exchange(exchangeForRebirth, [](Role& role) {
    const Value& row = table("transmigration")["data_down"][role.record.lvl];
    if (row.isNull()) throw Refused{notYet};
    if (role.get<Rebirths>().exchanged >= exchanges) throw Refused{usedUp};
    role.get<Bag>().pack(pill, row["award_num"][0].i(), Came::Reward);
    ++role.get<Rebirths>().exchanged;
    sink(role, levelsDown);
    tell(role);
});

const OnLook seen([](Role& other, LookedAt& seen) { seen.trangeLvl = other.get<Rebirths>().level; });
const OnStrength given([](Role& role) -> const Value& { return rowOf(role)["property"]; });

}  // namespace rebirth
