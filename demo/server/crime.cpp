// Crime (罪恶值): a player who attacks a peaceful player gets a grey name for a minute. Killing one brings crime
// points, which colour his name yellow and then red. They decrease with the time that he plays.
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

constexpr int32_t crimeChanged = 7;  // the kind of value in the message
constexpr int32_t outlaw = 28;       // the state of a player with a grey name
constexpr int32_t pointsForMurder = 100, pointsLostPerMinute = 10;

bool areAtWar(const Role& victim, const Role& attacker) {
    auto guild = victim.server.get<Guilds>().find(attacker.record.familyId);
    return guild && guild->enemies.count(victim.record.familyId);
}

// True if attacking the victim is a crime. It isn't one if the victim has committed a crime himself, in battles and
// dungeons, and during a war between the guilds of the two players.
bool isPeaceful(Role& victim, Role& attacker) {
    if (&victim == &attacker || !isInTheOpen(victim)) return false;
    bool isCriminal = victim.record.crime || victim.get<Player>().states.count(outlaw);
    return !isCriminal && !areAtWar(victim, attacker);
}

void change(Role& role, int32_t difference) {
    role.record.crime = std::max(role.record.crime + difference, 0);
    const Player& player = role.get<Player>();
    if (player.scene) player.tell(valuesChanged, player.id, crimeChanged, role.record.crime);
}

struct Atonement {
    static constexpr bool passes = true;
    bool isRunning = false;  // the timer that removes crime points is set
};
// Removes some crime points every minute, as long as the player is online and has any.
void atone(Role& role) {
    constexpr int64_t minute = 60'000;
    bool& isRunning = role.get<Atonement>().isRunning;
    if (isRunning || !role.gate || !role.record.crime) return;
    isRunning = true;
    role.server.after(minute, role, [](Role& role) {
        role.get<Atonement>().isRunning = false;
        if (role.gate && role.record.crime) change(role, -pointsLostPerMinute);
        atone(role);
    });
}

// A player who attacks a peaceful player becomes an outlaw for a minute. Further attacks renew that when less than half
// a minute is left.
const OnHurt attack([](Living& target, int64_t, Player& attacker) {
    constexpr int seconds = 60;
    constexpr int64_t renewalTime = 30'000;
    auto* victim = target.as<Player>();
    if (!victim || !isPeaceful(victim->role, attacker.role)) return;
    auto state = attacker.states.find(outlaw);
    bool isOutlaw = state != attacker.states.end();
    if (isOutlaw && state->second.until >= attacker.role.server.now() + renewalTime) return;
    affect(attacker, outlaw, 0, seconds, *victim);
});

const OnFall kill([](Role& victim, Living& killer) {
    auto murderer = killer.master();
    if (!murderer || !isPeaceful(victim, murderer->role)) return;
    Role& role = murderer->role;
    bool wasRed = isRed(role);
    change(role, pointsForMurder);
    if (!wasRed && isRed(role)) role.send(becameRed);
    atone(role);
});

const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) atone(role);
});

}  // namespace crime

bool demo::isInTheOpen(Role& role) {
    constexpr int32_t firstDungeon = 20000;  // and battlefields behind the dungeons
    auto scene = role.get<Player>().scene;
    return scene && scene->refills && scene->id < firstDungeon && scene->id != MAP_LONGCHENG;
}

bool demo::mayStrike(Player& attacker, Living& target) {
    auto victim = target.master();
    if (!target.isFairGame(attacker)) return false;
    if (!victim || victim == &attacker || !isInTheOpen(victim->role)) return true;
    // Players with a low level and players in a safe place can neither attack others nor be attacked.
    auto isProtected = [](const Player& player) {
        bool isBeginner = player.role.record.lvl <= youngest && player.scene->id != MAP_TOLVEK_B;
        return isBeginner || player.scene->isSafe(player.cell());
    };
    bool hasFightMode = attacker.role.record.fightState != 0;
    return hasFightMode && !isProtected(attacker) && !isProtected(*victim);
}

bool demo::isRed(const Role& role) { return role.record.crime >= 2 * crime::pointsForMurder; }
