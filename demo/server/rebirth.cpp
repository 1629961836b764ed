// Rebirth (转生): a role of a high level can be reborn for certain items, which makes it stronger. The player can also
// exchange five of his levels for such items, up to three times.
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
#include "screens/texts.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace rebirth {

using namespace demo;

constexpr int32_t rebirthChanged = 30;      // the message valuesChanged reports this kind of change
constexpr int32_t noExchangesLeft = -3807;  // the texts of refusals
constexpr int32_t pill = 210204001, levelsDown = 5, mostExchanges = 3;

const Value& rowOf(Role& role) { return table("transmigration")["data_base"][role.get<Rebirths>().level]; }

// Sends the number of rebirths to the player's own client and to the players around him, who see it beside his name.
void tell(Role& role) {
    const Rebirths& rebirths = role.get<Rebirths>();
    Player& player = role.get<Player>();
    player.look.nhlvl = rebirths.level;
    player.tell(valuesChanged, role.record.id, rebirthChanged, 0, 0, 0, rebirths.level, rebirths.exchanged);
}

const OnDeed comes([](Role& role, Deed deed, int32_t, int32_t) {
    const Rebirths& rebirths = role.get<Rebirths>();
    bool hasAny = rebirths.level || rebirths.exchanged;
    if (deed == Deed::Returned && hasAny) tell(role);
});

const OnCommand rise(beReborn, [](Role& role) {
    const Value& row = rowOf(role);
    int32_t item = row.i("cultivation");  // 0 after the last rebirth
    if (!item || role.record.lvl < row.i("level")) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().spend(item, row.i("item_num"));
    int32_t level = ++role.get<Rebirths>().level;
    tell(role);
    did(role, Deed::Reached, role.record.lvl);  // some tasks ask for a rebirth as if it were a level
    return level;
});

// Lowers the role's level by five and gives pills for a rebirth, whose number depends on the level.
const OnCommand exchange(exchangeForRebirth, [](Role& role) {
    const Value& row = table("transmigration")["data_down"][role.record.lvl];
    if (row.isNull()) throw Refused{Texts::conditionsNotMet};
    if (role.get<Rebirths>().exchanged >= mostExchanges) throw Refused{noExchangesLeft};
    role.get<Bag>().pack(pill, row["award_num"][0].i(), Came::Reward);
    ++role.get<Rebirths>().exchanged;
    sink(role, levelsDown);
    tell(role);
});

const OnLook seen([](Role& other, LookedAt& seen) { seen.trangeLvl = other.get<Rebirths>().level; });
const OnStrength given([](Role& role) -> const Value& { return rowOf(role)["property"]; });

}  // namespace rebirth
