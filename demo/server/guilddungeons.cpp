// What guilds fight together: their boss, and those who come for them in waves.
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

// Of one guild: whoever comes while others are there joins them.
struct GuildFight {
    std::shared_ptr<Scene> place;
    int32_t begun = 0, ends = 0, wave = 0;
    bool isOver = false;
};
struct GuildFights {
    static constexpr bool passes = true;
    std::map<std::pair<int64_t, int32_t>, std::weak_ptr<GuildFight>> latest;
};

// For whom somebody fights there, also while he is led out because he has left that guild, or when he joins one.
struct Side {
    static constexpr bool passes = true;
    int64_t party = 0;
    std::shared_ptr<GuildFight> fight;
};
int64_t partyOf(Role& role) { return role.get<Side>().party; }
Maybe<GuildFight> fightOf(Role& role) { return role.get<Side>().fight.get(); }
int32_t left(const Role& role, const GuildFight& fight) { return std::max(fight.ends - role.server.seconds(), 0); }

// Who is in it, on whichever floor.
std::vector<Role*> fighters(const GuildFight& fight) {
    std::vector<Role*> all;
    fight.place->server.accounts.eachRole([&](Role& role) {
        if (fightOf(role) == &fight && role.get<Excursion>().place() && !staysAway(role)) all.push_back(&role);
    });
    return all;
}

template <int32_t dungeon> void begin(Role& role, Scene& scene) {
    int32_t now = role.server.seconds();
    auto& latest = role.server.get<GuildFights>().latest;
    std::erase_if(latest, [](const auto& fight) { return fight.second.expired(); });
    role.get<Side>().fight = made<GuildFight>(scene.shared_from_this(), now, now + DupVo::limitOf(dungeon));
    latest[{partyOf(role), dungeon}] = role.get<Side>().fight;
}
template <int32_t dungeon> std::shared_ptr<Scene> join(Role& role) {
    int64_t party = role.record.familyId ? role.record.familyId : role.record.id;
    auto fight = valueIn(role.server.get<GuildFights>().latest, {party, dungeon}).lock();
    bool isFought = fight && !fight->isOver && left(role, *fight) && !fighters(*fight).empty();
    role.get<Side>() = {party, isFought ? fight : nullptr};
    return isFought ? fight->place : nullptr;
}
void leave(Role& role) { role.get<Side>().fight = nullptr; }

bool isBossFloor(const Scene& scene) { return scene.id / 100 * 100 == MAP_HANGHUIBOSS; }

std::array<int32_t, 2> living(const Scene& scene) {
    std::array<int32_t, 2> count{};
    for (const auto& thing : scene.things)
        if (auto* monster = thing->as<Monster>(); monster && monster->hp > 0) ++count[monster->row.i("boss") ? 1 : 0];
    return count;
}

void tellBoss(Role& role, const Scene& scene) {
    auto [monsters, bosses] = living(scene);
    role.send(newDungeonTargets, DungeonTargets{monsters, bosses}, GuildBoss{left(role, *fightOf(role)), bosses});
}

const Value& waves() { return table("league_tafang")["attack"]; }

// His client leads him out at the end of the time.
void tellWave(Role& role) {
    constexpr int32_t toLeave = 10;
    const GuildFight& fight = *fightOf(role);
    int32_t time = fight.isOver ? toLeave : std::max(left(role, fight), 1);
    if (fight.wave) role.send(newGuildWave, GuildWave{fight.wave, static_cast<int32_t>(waves().size()), time});
}

// Around whoever has beaten the last one.
void nextWave(Role& role, Scene& scene) {
    Player& player = role.get<Player>();
    GuildFight& fight = *fightOf(role);
    const Value& coming = waves()[++fight.wave];
    for (Role* fighter : fighters(fight)) tellWave(*fighter);
    for (int32_t i = 0; i < coming.i("num"); ++i)
        provoke(scene.spawn(coming.i("monster"), scene.openNear({player.px + 5 - i % 3, player.py - 4 + i / 3 * 2})),
                player);
}

void tellEnd(Role& role, bool isHeld) {
    constexpr int32_t onlyShown = 10, held = 790, gaveWay = 791;
    if (role.chat) role.chat->send(chatNoticeCame, onlyShown, isHeld ? held : gaveWay, fightOf(role)->wave);
}

// Each wave brings something for whoever fights, and for the guild.
void heldOff(Role& role, Scene& scene) {
    GuildFight& fight = *fightOf(role);
    const Value& reward = waves()[fight.wave];
    std::vector<Role*> all = fighters(fight);
    for (Role* fighter : all)
        fighter->get<Bag>().reward(reward["award_item"], std::vector<Value>{1}, Came::Found);  // the fight goes on
    if (auto guild = role.server.get<Guilds>().find(partyOf(role))) {
        guild->money += reward.i("hanghui_zj");
        for (Role* fighter : all)
            fighter->send(guildFundsChanged, GuildFunds{role.record.id, reward.i("hanghui_zj"), guild->money});
    }
    if (fight.wave < static_cast<int32_t>(waves().size())) return nextWave(role, scene);
    fight.isOver = true;
    for (Role* fighter : all) {
        auto& own = fighter->get<Dungeons>();
        ++own.ofRun(MAP_SHOUWEI).runs;
        own.cleared[MAP_SHOUWEI] = 1;
        fighter->send(dungeonEnded, MAP_SHOUWEI);
        tellEnd(*fighter, true);
    }
}

// It begins when the first one sees it.
const OnDeed came([](Role& role, Deed deed, int32_t, int32_t) {
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Entered || !scene || !fightOf(role)) return;
    if (isBossFloor(*scene)) tellBoss(role, *scene);
    if (scene->id != MAP_SHOUWEI + 1) return;
    if (fightOf(role)->wave) tellWave(role);
    else nextWave(role, *scene);
});

void giveWay(Role& role) {
    const GuildFight& fight = *fightOf(role);
    if (fight.wave && !fight.isOver) {
        tellEnd(role, false);
        role.get<Dungeons>().ofRun(MAP_SHOUWEI).runs += fight.wave > 1;  // a wave that was beaten has paid already
    }
    leave(role);
}

const OnDungeon boss(MAP_HANGHUIBOSS, MAP_HANGHUIBOSS, {begin<MAP_HANGHUIBOSS>, {{}, leave}, join<MAP_HANGHUIBOSS>});
const OnDungeon guard(MAP_SHOUWEI, MAP_SHOUWEI, {begin<MAP_SHOUWEI>, {tellWave, giveWay}, join<MAP_SHOUWEI>});

const OnDeed goes([](Role& role, Deed deed, int32_t, int32_t) {
    bool isThere = has(std::array{MAP_HANGHUIBOSS, MAP_SHOUWEI}, role.get<Dungeons>().current);
    if (deed == Deed::LeftGuild && isThere) role.get<Excursion>().end();
});

// Everybody in the guild hears how long it took.
void tellGuild(Role& role) {
    auto& guilds = role.server.get<Guilds>();
    int32_t took = role.server.seconds() - fightOf(role)->begun;
    if (auto guild = guilds.find(partyOf(role)))
        guilds.eachMember(*guild, [took](Role& member) {
            constexpr int32_t inChat = 6, bossFell = 632;
            if (member.chat) member.chat->send(chatNoticeCame, inChat, bossFell, took);
        });
}

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto scene = role.get<Player>().scene;
    auto fight = fightOf(role);
    if (deed != Deed::Killed || !scene || !fight) return;
    bool isCleared = living(*scene) == std::array<int32_t, 2>{};
    if (isBossFloor(*scene)) {
        fight->isOver |= isCleared && scene->row()["exits"].isNull();  // who comes now finds others
        for (Role* fighter : fighters(*fight))
            if (fighter->get<Player>().scene == scene) tellBoss(*fighter, *scene);
        if (table("robot")[monster].i("boss")) tellGuild(role);
    }
    if (scene->id == MAP_SHOUWEI + 1 && isCleared && !fight->isOver) heldOff(role, *scene);
});

}  // namespace guilddungeons
