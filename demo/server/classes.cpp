// Classes (职业): a character begins with one of the three classes, learns the others later, and can switch between
// those that he has learned.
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

constexpr int32_t notAllowed = -1, notSafe = -2401, tooSoon = -2402, levelTooLow = -2101;
constexpr int32_t classCount = 3;
constexpr int32_t pause = 120;  // seconds between two changes

bool isSafe(const Player& player) { return player.scene && player.scene->isSafe(player.cell()); }
// `time` is the second from which on the player can switch again. It is ignored if it is too far in the future, because
// the clock of the computer was wrong then.
bool isTooSoon(const Role& role) {
    int32_t secondsLeft = role.record.time - role.server.seconds();
    return secondsLeft > 0 && secondsLeft <= pause;
}

// Throws Refused{} if the player can't change to the class `faction` now. `isNew` means that he would learn it, and
// `isInMatch` that he is in the arena and the match hasn't begun. There he can switch at any time, but can't learn a
// class. Everywhere else he must be in a safe zone and wait for two minutes after the previous change.
void checkChange(Role& role, int32_t faction, bool isNew, bool isInMatch) {
    if (faction < 1 || faction > classCount || (isInMatch && isNew)) throw Refused{notAllowed};
    if (!isInMatch && !isSafe(role.get<Player>())) throw Refused{notSafe};
    if (!isInMatch && isTooSoon(role)) throw Refused{tooSoon};
    int page = static_cast<int>(role.record.funArr.size()) - 1;  // 0 for learning the second class, 1 for the third
    if (isNew && !isOpen(role, "zhuanzhi", page)) throw Refused{levelTooLow};
}

// Switches to another class, which the player learns if he doesn't know it yet. Returns the second from which on he can
// switch again.
const OnCommand changeClass(switchClass, [](Role& role, int32_t faction) {
    PlayerRecord& record = role.record;
    bool isInMatch = record.sceneId == Map_Saiji && awaitsFight(role), isNew = !has(record.funArr, faction);
    checkChange(role, faction, isNew, isInMatch);
    record.faction = faction;
    std::vector<int32_t>& knownClasses = record.funArr;
    if (isNew) knownClasses.push_back(faction);
    // A player who has learned a second class may choose which of the two is his first one, because his equipment and
    // the conditions for new skills depend on that. The client asks him as long as `hook` is 1, see `chooseBase`.
    bool hasToChoose = isNew && knownClasses.size() == 2;
    if (hasToChoose) record.hook = 1;
    if (!isInMatch) record.time = role.server.seconds() + pause;
    role.get<Bag>().changeWorn();
    recount(role);
    Player& player = role.get<Player>();
    if (isInMatch) hurt(player, -player.maxhp, Hurt::Silent, player);  // heals him, because the match begins soon
    return record.time;
});

// A player with two classes chooses which of them is his first one. He can't change that later. The client asks him in
// each scene until he has chosen.
const OnCommand chooseBase(Events::playerselectfun, [](Role& role, int32_t faction) {
    PlayerRecord& record = role.record;
    if (!record.hook || !has(record.funArr, faction)) throw Refused{notAllowed};
    record.hook = 0;
    if (record.funArr[0] == faction) return;
    std::swap(record.funArr[0], *std::ranges::find(record.funArr, faction));
    record.faction = faction;
    role.get<Bag>().swapSets();
});

}  // namespace classes
