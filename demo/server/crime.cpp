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

// True if the attacker's guild has the victim's guild in its list of enemies.
bool areAtWar(const Role& victim, const Role& attacker) {
    auto guild = victim.server.get<Guilds>().find(attacker.record.familyId);
    return guild && guild->enemies.count(victim.record.familyId);
}

// True if the victim is a peaceful player, so that attacking him is a crime. That is only possible in the open world,
// not in dungeons and battles. A victim with crime points or a grey name isn't peaceful, and neither is one whose guild
// is at war with the attacker's guild.
bool isPeaceful(Role& victim, Role& attacker) {
    if (&victim == &attacker || !isInTheOpen(victim)) return false;
    bool isCriminal = victim.record.crime || victim.get<Player>().states.count(outlaw);
    return !isCriminal && !areAtWar(victim, attacker);
}

// Adds `difference` to the player's crime points, which can't become negative, and sends the new number.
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

// A player who kills a peaceful player, himself or with his pet, gets crime points.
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
    constexpr int32_t firstDungeon = 20000;  // scenes from this id on are dungeons and battlefields
    auto scene = role.get<Player>().scene;
    return scene && scene->refills && scene->id < firstDungeon && scene->id != MAP_LONGCHENG;
}

bool demo::mayStrike(Player& attacker, Living& target) {
    auto victim = target.master();  // the attacked player, or the owner of the attacked pet. Null for a monster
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
