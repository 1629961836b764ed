// A character may learn the other two classes as well, and change between all that he has.
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Duels.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"
#include "session/messages.h"
#include "world/notices/events.h"

namespace classes {

using namespace demo;

constexpr int32_t unknown = -1, notSafe = -2401, tooSoon = -2402, notYet = -2101;
constexpr int32_t pause = 120;  // seconds between two changes

bool isSafe(const Player& player) { return player.scene && player.scene->isSafe(player.cell()); }
// Whatever the clock was when he changed.
bool isTooSoon(const Role& role) {
    int32_t left = role.record.time - role.server.seconds();
    return left > 0 && left <= pause;
}

// Before a match of the season one may choose at once.
const OnCommand changeClass(switchClass, [](Role& role, int32_t faction) {
    PlayerRecord& record = role.record;
    bool isMatch = record.sceneId == Map_Saiji && awaitsFight(role), isNew = !has(record.funArr, faction);
    if (faction < 1 || faction > 3 || (isMatch && isNew)) throw Refused{unknown};
    if (!isMatch && !isSafe(role.get<Player>())) throw Refused{notSafe};
    if (!isMatch && isTooSoon(role)) throw Refused{tooSoon};
    if (isNew && !isOpen(role, "zhuanzhi", static_cast<int>(record.funArr.size()) - 1)) throw Refused{notYet};
    record.faction = faction;
    if (isNew) record.funArr.push_back(faction);
    if (isNew && record.funArr.size() == 2) record.hook = 1;
    if (!isMatch) record.time = role.server.seconds() + pause;
    role.get<Bag>().changeWorn();
    recount(role);
    Player& player = role.get<Player>();
    if (isMatch) hurt(player, -player.maxhp, Hurt::Silent, player);  // no time is left to recover
    return record.time;
});

// A player with two classes chooses for good which one is the first. The client asks him in each scene until he has
// chosen.
const OnCommand chooseBase(Events::playerselectfun, [](Role& role, int32_t faction) {
    PlayerRecord& record = role.record;
    if (!record.hook || !has(record.funArr, faction)) throw Refused{unknown};
    record.hook = 0;
    if (record.funArr[0] == faction) return;
    std::swap(record.funArr[0], *std::ranges::find(record.funArr, faction));
    record.faction = faction;
    role.get<Bag>().swapSets();
});

}  // namespace classes
