// What guilds fight together: their boss, and those who come for them in waves.
#include "Bag.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Guilds.h"
#include "OnCommand.h"

namespace guilddungeons {

using namespace demo;

struct GuildFight {
    static constexpr bool passes = true;
    explicit GuildFight(Role& role) : role(role) {}

    int32_t left() const { return std::max(ends - role.server.seconds(), 0); }
    void begin(int32_t dungeon) {
        wave = 0, isOver = false;
        begun = role.server.seconds();
        ends = begun + table("script")[dungeon]["scene"][0]["limit"].i("use_time");
    }

    Role& role;
    int32_t begun = 0, ends = 0, wave = 0;
    bool isOver = true;
};

bool isBossFloor(const Scene& scene) { return scene.id / 100 * 100 == MAP_HANGHUIBOSS; }

std::array<int32_t, 2> living(const Scene& scene) {
    std::array<int32_t, 2> count{};
    for (const auto& thing : scene.things)
        if (auto* monster = thing->as<Monster>(); monster && monster->hp > 0) ++count[monster->row.i("boss") ? 1 : 0];
    return count;
}

void tellBoss(Role& role, const Scene& scene) {
    auto [monsters, bosses] = living(scene);
    role.send(801014, DungeonTargets{monsters, bosses}, GuildBoss{role.get<GuildFight>().left(), bosses});
}

const Value& waves() { return table("league_tafang")["attack"]; }

void nextWave(Role& role, Scene& scene) {
    Player& player = role.get<Player>();
    auto& fight = role.get<GuildFight>();
    const Value& coming = waves()[++fight.wave];
    role.send(801019, GuildWave{fight.wave, static_cast<int32_t>(waves().size()), fight.left()});
    for (int32_t i = 0; i < coming.i("num"); ++i)
        provoke(scene.spawn(coming.i("monster"), scene.openNear({player.px + 5 - i % 3, player.py - 4 + i / 3 * 2})),
                player);
}

void tellEnd(Role& role, bool isHeld) {
    constexpr int32_t onlyShown = 10, held = 790, gaveWay = 791;
    auto& fight = role.get<GuildFight>();
    if (role.chat) role.chat->send(950001, onlyShown, isHeld ? held : gaveWay, fight.wave);
    fight.isOver = true;
}

// Each wave brings something for whoever fights, and for the guild.
void heldOff(Role& role, Scene& scene) {
    auto& fight = role.get<GuildFight>();
    const Value& reward = waves()[fight.wave];
    role.get<Bag>().reward(reward["award_item"], std::vector<Value>{1}, Came::Found);  // the fight goes on
    if (Guild* guild = role.server.get<Guilds>().find(role.record.familyId)) {
        guild->money += reward.i("hanghui_zj");
        role.send(800229, GuildFunds{role.record.id, reward.i("hanghui_zj"), guild->money});
    }
    if (fight.wave < static_cast<int32_t>(waves().size())) return nextWave(role, scene);
    auto& own = role.get<Dungeons>();
    ++own.of(MAP_SHOUWEI).runs, own.cleared[MAP_SHOUWEI] = 1;
    role.send(801011, MAP_SHOUWEI);
    tellEnd(role, true);
}

// It begins when the player sees it.
const OnDeed came([](Role& role, Deed deed, int32_t, int32_t) {
    Scene* scene = role.get<Player>().scene;
    if (deed != Deed::Entered || !scene) return;
    if (isBossFloor(*scene)) tellBoss(role, *scene);
    if (scene->id == MAP_SHOUWEI + 1 && !role.get<GuildFight>().wave) nextWave(role, *scene);
});

// His client leads him out at the end of the time.
void tellWave(Role& role) {
    constexpr int32_t toLeave = 10;
    const auto& fight = role.get<GuildFight>();
    if (!fight.wave) return;
    int32_t left = fight.isOver ? toLeave : std::max(fight.left(), 1);
    role.send(801019, GuildWave{fight.wave, static_cast<int32_t>(waves().size()), left});
}
void giveWay(Role& role) {
    const auto& fight = role.get<GuildFight>();
    if (fight.wave && !fight.isOver) tellEnd(role, false);
}

template <int32_t dungeon> void begin(Role& role, Scene&) { role.get<GuildFight>().begin(dungeon); }
const OnDungeon boss(MAP_HANGHUIBOSS, MAP_HANGHUIBOSS, {begin<MAP_HANGHUIBOSS>});
const OnDungeon guard(MAP_SHOUWEI, MAP_SHOUWEI, {begin<MAP_SHOUWEI>, {tellWave, giveWay}});

// Everybody in the guild hears how long it took.
void tellGuild(Role& role) {
    auto& guilds = role.server.get<Guilds>();
    if (Guild* guild = guilds.find(role.record.familyId))
        guilds.eachMember(*guild, [seconds = role.server.seconds() - role.get<GuildFight>().begun](Role& member) {
            constexpr int32_t inChat = 6, bossFell = 632;
            if (member.chat) member.chat->send(950001, inChat, bossFell, seconds);
        });
}

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    Scene* scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene) return;
    if (isBossFloor(*scene)) {
        tellBoss(role, *scene);
        if (table("robot")[monster].i("boss")) tellGuild(role);
    }
    bool isHeldOff = scene->id == MAP_SHOUWEI + 1 && living(*scene) == std::array<int32_t, 2>{};
    if (isHeldOff && role.get<GuildFight>().wave) heldOff(role, *scene);
});

}  // namespace guilddungeons
