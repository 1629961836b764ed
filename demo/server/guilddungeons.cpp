// The dungeons in which the members of a guild fight together: the guild's boss, and the defence against waves of
// monsters.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/chat/messages.h"
#include "features/dungeons/messages.h"
#include "features/guild/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/Scenes.h"
#include "Guilds.h"
#include "OnCommand.h"

namespace guilddungeons {

using namespace demo;

// A fight that the members of one guild share. A member who comes later joins the others.
struct GuildFight {
    std::shared_ptr<Scene> place;
    int32_t begun = 0, ends = 0;  // seconds
    int32_t wave = 0;             // the present wave of attackers; 0 before the first one
    bool isOver = false;
};
struct GuildFights {
    static constexpr bool passes = true;
    std::map<std::pair<int64_t, int32_t>, std::weak_ptr<GuildFight>> latest;  // by party and dungeon
};

// The fight in which a player takes part, and for whom he fights. `party` is the id of his guild, or his own id if he
// has none. It stays the same until the end of the fight, even if he leaves his guild or joins another one.
struct Side {
    static constexpr bool passes = true;
    int64_t party = 0;
    std::shared_ptr<GuildFight> fight;
};
int64_t partyOf(Role& role) { return role.get<Side>().party; }
Maybe<GuildFight> fightOf(Role& role) { return role.get<Side>().fight.get(); }
int32_t secondsLeft(const Role& role, const GuildFight& fight) {
    return std::max(fight.ends - role.server.seconds(), 0);
}

// The players who take part in the fight, on all floors of the dungeon.
std::vector<Role*> fightersIn(const GuildFight& fight) {
    std::vector<Role*> fighters;
    fight.place->server.accounts.eachRole([&](Role& role) {
        bool takesPart = fightOf(role) == &fight && role.get<Excursion>().place();
        if (takesPart && !staysAway(role)) fighters.push_back(&role);
    });
    return fighters;
}

template <int32_t dungeon> void beginFight(Role& role, Scene& scene) {
    int32_t now = role.server.seconds();
    auto& latest = role.server.get<GuildFights>().latest;
    std::erase_if(latest, [](const auto& fight) { return fight.second.expired(); });
    role.get<Side>().fight = made<GuildFight>(scene.shared_from_this(), now, now + DupVo::limitOf(dungeon));
    latest[{partyOf(role), dungeon}] = role.get<Side>().fight;
}

// Returns the place where other members of the player's guild are fighting; null if he has to begin a fight himself.
template <int32_t dungeon> std::shared_ptr<Scene> joinFight(Role& role) {
    int64_t party = role.record.familyId ? role.record.familyId : role.record.id;
    auto fight = valueIn(role.server.get<GuildFights>().latest, {party, dungeon}).lock();
    bool canJoin = fight && !fight->isOver && secondsLeft(role, *fight) && !fightersIn(*fight).empty();
    if (!canJoin) fight = nullptr;
    role.get<Side>() = {party, fight};
    return fight ? fight->place : nullptr;
}
void leaveFight(Role& role) { role.get<Side>().fight = nullptr; }

// The guild's boss (行会BOSS): the members fight their way through several floors.

bool isBossFloor(const Scene& scene) { return scene.id / 100 * 100 == MAP_HANGHUIBOSS; }

DungeonTargets livingIn(const Scene& scene) {
    DungeonTargets living;
    for (const auto& thing : scene.things) {
        auto* monster = thing->as<Monster>();
        if (!monster || monster->hp <= 0) continue;
        if (monster->row.i("boss")) ++living.bosses;
        else ++living.monsters;
    }
    return living;
}
bool isCleared(const Scene& scene) {
    DungeonTargets living = livingIn(scene);
    return !living.monsters && !living.bosses;
}

void tellBossFloor(Role& role, const Scene& scene) {
    DungeonTargets living = livingIn(scene);
    role.send(newDungeonTargets, living, GuildBoss{secondsLeft(role, *fightOf(role)), living.bosses});
}

// The guild's defence (行会守卫): waves of monsters attack the players. Each wave is stronger than the one before.

const Value& waves() { return table("league_tafang")["attack"]; }

// Tells the client the present wave and the time that is left. When that time is over, the client leads the player out.
void tellWave(Role& role) {
    constexpr int32_t secondsToLeave = 10;
    const GuildFight& fight = *fightOf(role);
    int32_t time = fight.isOver ? secondsToLeave : std::max(secondsLeft(role, fight), 1);
    if (fight.wave) role.send(newGuildWave, GuildWave{fight.wave, static_cast<int32_t>(waves().size()), time});
}

// `role` is the player who has killed the last monster of the previous wave. The monsters of the next wave appear near
// him in rows of three, and attack him.
void beginNextWave(Role& role, Scene& scene) {
    Player& player = role.get<Player>();
    GuildFight& fight = *fightOf(role);
    ++fight.wave;
    const Value& wave = waves()[fight.wave];
    for (Role* fighter : fightersIn(fight)) tellWave(*fighter);
    for (int32_t i = 0; i < wave.i("num"); ++i) {
        int32_t column = i % 3, row = i / 3;
        Cell cell = scene.openNear({player.px + 5 - column, player.py - 4 + row * 2});
        provoke(scene.spawn(wave.i("monster"), cell), player);
    }
}

// Shows the player how the defence has ended, with the number of the last wave.
void tellResult(Role& role, bool isWon) {
    constexpr int32_t onScreen = 10, allWavesBeaten = 790, defeated = 791;
    if (role.chat) role.chat->send(chatNoticeCame, onScreen, isWon ? allWavesBeaten : defeated, fightOf(role)->wave);
}

// All players in the fight get the items for the wave, and their guild gets funds.
void rewardWave(Role& role) {
    const GuildFight& fight = *fightOf(role);
    const Value& wave = waves()[fight.wave];
    std::vector<Role*> fighters = fightersIn(fight);
    // With Came::Found the client shows no window with the reward, which would disturb the fight.
    for (Role* fighter : fighters) fighter->get<Bag>().reward(wave["award_item"], std::vector<Value>{1}, Came::Found);
    auto guild = role.server.get<Guilds>().find(partyOf(role));
    if (!guild) return;
    int32_t funds = wave.i("hanghui_zj");
    guild->money += funds;
    for (Role* fighter : fighters) fighter->send(guildFundsChanged, GuildFunds{role.record.id, funds, guild->money});
}

void endWonDefence(GuildFight& fight) {
    fight.isOver = true;
    for (Role* fighter : fightersIn(fight)) {
        auto& dungeons = fighter->get<Dungeons>();
        ++dungeons.ofRun(MAP_SHOUWEI).runs;
        dungeons.cleared[MAP_SHOUWEI] = 1;
        fighter->send(dungeonEnded, MAP_SHOUWEI);
        tellResult(*fighter, true);
    }
}

void waveBeaten(Role& role, Scene& scene) {
    GuildFight& fight = *fightOf(role);
    rewardWave(role);
    bool wasLastWave = fight.wave >= static_cast<int32_t>(waves().size());
    if (wasLastWave) endWonDefence(fight);
    else beginNextWave(role, scene);
}

// A player has left the defence, or its time is over. The run only counts as one of today's runs if a wave was beaten,
// because only then he has got a reward.
void leaveDefence(Role& role) {
    const GuildFight& fight = *fightOf(role);
    if (fight.wave && !fight.isOver) {
        tellResult(role, false);
        bool wasRewarded = fight.wave > 1;
        if (wasRewarded) ++role.get<Dungeons>().ofRun(MAP_SHOUWEI).runs;
    }
    leaveFight(role);
}

const OnDungeon boss(MAP_HANGHUIBOSS, MAP_HANGHUIBOSS,
                     {.begin = beginFight<MAP_HANGHUIBOSS>,
                      .venue = {.left = leaveFight},
                      .join = joinFight<MAP_HANGHUIBOSS>});
const OnDungeon defence(MAP_SHOUWEI, MAP_SHOUWEI,
                        {.begin = beginFight<MAP_SHOUWEI>,
                         .venue = {.tell = tellWave, .left = leaveDefence},
                         .join = joinFight<MAP_SHOUWEI>});

constexpr int32_t defenceScene = MAP_SHOUWEI + 1;

// The first wave comes when the first player has loaded the scene.
const OnDeed entered([](Role& role, Deed deed, int32_t, int32_t) {
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Entered || !scene || !fightOf(role)) return;
    if (isBossFloor(*scene)) tellBossFloor(role, *scene);
    if (scene->id != defenceScene) return;
    if (fightOf(role)->wave) tellWave(role);
    else beginNextWave(role, *scene);
});

// A player who leaves his guild also has to leave its dungeon.
const OnDeed leftGuild([](Role& role, Deed deed, int32_t, int32_t) {
    bool isInDungeon = has(std::array{MAP_HANGHUIBOSS, MAP_SHOUWEI}, role.get<Dungeons>().current);
    if (deed == Deed::LeftGuild && isInDungeon) role.get<Excursion>().end();
});

// When the boss is dead, the chat tells all members of the guild how long the fight has taken.
void announceVictory(Role& role) {
    auto& guilds = role.server.get<Guilds>();
    auto guild = guilds.find(partyOf(role));
    if (!guild) return;
    int32_t seconds = role.server.seconds() - fightOf(role)->begun;
    guilds.eachMember(*guild, [seconds](Role& member) {
        constexpr int32_t inChat = 6, bossKilled = 632;
        if (member.chat) member.chat->send(chatNoticeCame, inChat, bossKilled, seconds);
    });
}

void killedOnBossFloor(Role& role, int32_t monster, const Scene& scene) {
    GuildFight& fight = *fightOf(role);
    // Members who come after the end of the fight begin a new one.
    bool isLastFloor = scene.row()["exits"].isNull();
    if (isLastFloor && isCleared(scene)) fight.isOver = true;
    for (Role* fighter : fightersIn(fight))
        if (fighter->get<Player>().scene == &scene) tellBossFloor(*fighter, scene);
    if (table("robot")[monster].i("boss")) announceVictory(role);
}

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto scene = role.get<Player>().scene;
    auto fight = fightOf(role);
    if (deed != Deed::Killed || !scene || !fight) return;
    if (isBossFloor(*scene)) killedOnBossFloor(role, monster, *scene);
    if (scene->id == defenceScene && isCleared(*scene) && !fight->isOver) waveBeaten(role, *scene);
});

}  // namespace guilddungeons
