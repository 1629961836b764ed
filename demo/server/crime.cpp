// Whoever strikes a peaceful player has a grey name for a while, and whoever kills one a yellow one, or a red one when
// he does it again. It pales with time.
#include "Crime.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "Guilds.h"
#include "OnHurt.h"
#include "Scene.h"
#include "Server.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace crime {

using namespace demo;

constexpr int32_t crimeChanged = 7;  // what the push valuesChanged is about
constexpr int32_t outlaw = 28;       // a state
constexpr int32_t murder = 100, atoned = 10;

// Of two guilds at war nobody is.
bool isPeaceful(Role& victim, Role& attacker) {
    auto& guilds = victim.server.get<Guilds>();
    auto own = guilds.find(attacker.record.familyId);
    return &victim != &attacker && isInTheOpen(victim) && !victim.record.crime &&
           !victim.get<Player>().states.count(outlaw) && !(own && own->enemies.count(victim.record.familyId));
}

void change(Role& role, int32_t by) {
    role.record.crime = std::max(role.record.crime + by, 0);
    const Player& player = role.get<Player>();
    if (player.scene) player.tell(valuesChanged, player.id, crimeChanged, role.record.crime);
}

// Once a minute, as long as he plays.
struct Atonement {
    static constexpr bool passes = true;
    bool isRunning = false;
};
void atone(Role& role) {
    bool& isRunning = role.get<Atonement>().isRunning;
    if (isRunning || !role.gate || !role.record.crime) return;
    isRunning = true;
    role.server.after(60'000, role, [](Role& role) {
        role.get<Atonement>().isRunning = false;
        if (role.gate && role.record.crime) change(role, -atoned);
        atone(role);
    });
}

const OnHurt strikes([](Living& target, int64_t, Player& by) {
    constexpr int seconds = 60;
    constexpr int64_t renewed = 30'000;
    auto* victim = target.as<Player>();
    if (!victim || !isPeaceful(victim->role, by.role)) return;
    auto held = by.states.find(outlaw);
    if (held == by.states.end() || held->second.until < by.role.server.now() + renewed)
        affect(by, outlaw, 0, seconds, *victim);
});

const OnFall kills([](Role& role, Living& killer) {
    auto murderer = killer.master();
    if (!murderer || !isPeaceful(role, murderer->role)) return;
    bool wasRed = isRed(murderer->role);
    change(murderer->role, murder);
    if (!wasRed && isRed(murderer->role)) murderer->role.send(becameRed);
    atone(murderer->role);
});

const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) atone(role);
});

}  // namespace crime

bool demo::isInTheOpen(Role& role) {
    constexpr int32_t firstOfBattles = 20000;
    auto scene = role.get<Player>().scene;
    return scene && scene->refills && scene->id < firstOfBattles && scene->id != MAP_LONGCHENG;
}

bool demo::mayStrike(Player& attacker, Living& target) {
    auto victim = target.master();
    if (!target.isFairGame(attacker)) return false;
    if (!victim || victim == &attacker || !isInTheOpen(victim->role)) return true;
    auto isLeftAlone = [](const Player& one) {
        bool isYoung = one.role.record.lvl <= youngest && one.scene->id != MAP_TOLVEK_B;
        return isYoung || one.scene->isSafe(one.cell());
    };
    return attacker.role.record.fightState && !isLeftAlone(attacker) && !isLeftAlone(*victim);
}

bool demo::isRed(const Role& role) { return role.record.crime >= 2 * crime::murder; }
