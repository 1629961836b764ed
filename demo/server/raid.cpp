// The demon raid (群魔): demons attack the players in waves, and their lord comes with the last wave. A player can buy
// inspiration, which makes him stronger until the battle ends.
#include "Bag.h"
#include "Battle.h"
#include "Boards.h"
#include "Deeds.h"
#include "features/guidepanels/battles/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "world/notices/messages.h"

namespace raid {

using namespace demo;

struct Raid {
    static constexpr const char* saved = "raid";
    int32_t wave = 0;  // how many waves have come
    int32_t next = 0;  // the second in which the next wave comes
    bool isLordDead = false;
    std::map<int64_t, int32_t> bought;  // by role: how often the player has bought inspiration
};
Raid& raidOf(Server& server) { return server.get<Raid>(); }
const Value& terms() { return table("battle")[Map_QUNMO]; }
const Value& waveRows() { return terms()["waves"]; }
int32_t demonLordId() { return terms().i("flag_id"); }

// Returns the state of the waves for the client: the number of the current wave, the number of all waves, and the
// second in which the next wave comes.
Battlefield::Waves state(Server& server) {
    return {std::max(raidOf(server).wave, 1), static_cast<int32_t>(waveRows().size()), raidOf(server).next};
}

// The demon lord if he is in the scene, else null.
Maybe<Monster> demonLordIn(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* demon = thing->as<Monster>(); demon && demon->record.cid == demonLordId()) return demon;
    return nullptr;
}

// Spawns the demons of a wave. They are distributed evenly among the players: each demon appears near one of them, and
// attacks him.
void spawnWave(Scene& scene, const Value& wave, const std::vector<Player*>& players) {
    for (int32_t i = 0; i < wave.i("num"); ++i) {
        Player& target = *players[static_cast<size_t>(i) % players.size()];
        Cell place = scene.openNear({target.px + 5 - i % 3, target.py - 4 + i / 3 * 2});
        provoke(scene.spawn(wave.i("monster"), place), target);
    }
}

// Runs once a second: sends the next wave when it is due, and ends the battle when the demon lord is dead.
void sendWaves(Battle& battle) {
    Raid& raid = raidOf(battle.server);
    if (raid.isLordDead) return battle.finish();
    auto scene = battle.server.world.scene(Map_QUNMO);
    scene->refills = false;  // killed demons don't come back
    std::vector<Player*> players;
    battle.each([&](Role& role) { players.push_back(&role.get<Player>()); });
    auto lastWave = static_cast<int32_t>(waveRows().size());
    if (raid.wave == lastWave && !demonLordIn(*scene)) {
        // The server was restarted during the last wave, and monsters aren't saved. So this wave comes again.
        --raid.wave;
        raid.next = 0;
    }
    bool isDue = battle.server.seconds() >= raid.next && raid.wave < lastWave;
    if (!isDue || players.empty()) return;
    const Value& wave = waveRows()[raid.wave];
    ++raid.wave;
    raid.next = battle.server.seconds() + terms().i("inv_time");
    for (Player* player : players) player->role.send(newRaidState, state(battle.server), 1);
    spawnWave(*scene, wave, players);
}

void finishRaid(Battle& battle) {
    enum End : int32_t { HeldOff = 9, LordIsDead };
    battle.rewardPlaces();
    int32_t end = raidOf(battle.server).isLordDead ? LordIsDead : HeldOff;
    battle.each([&](Role& role) { battle.tellEnd(role, end); });
    battle.clear();
}

// The life of the demon lord. Before he comes it is his full life, and 0 when he is dead.
int32_t lifeOfLord(Server& server) {
    if (auto demon = demonLordIn(*server.world.scene(Map_QUNMO))) return static_cast<int32_t>(demon->hp);
    if (raidOf(server).isLordDead) return 0;
    constexpr int32_t fullLife = 0;  // place of the attribute
    return table("robot")[demonLordId()]["property"][fullLife].i();
}

void prepareRaid(Battle& battle) {
    raidOf(battle.server) = {};
    raidOf(battle.server).next = battle.begins;
}
void showRaid(Battle& battle, Role& role, Battlefield::Phase&, BattleRanks&) {
    auto& boards = role.get<Boards>();
    boards.show(newRaidState, std::pair(state(battle.server), 0));
    boards.show(newLordLife, lifeOfLord(battle.server));
}
constexpr int32_t raidActivity = 65;
const OnBattle raid({.scene = Map_QUNMO,
                     .activity = raidActivity,
                     .begin = prepareRaid,
                     .second = sendWaves,
                     .end = finishRaid,
                     .look = showRaid});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && monster == demonLordId()) raidOf(role.server).isLordDead = true;
});

// Answers how often the player has bought inspiration in this battle. With `buys` he buys it once more.
const OnCommand inspire(inspireFighters, [](Role& role, int32_t buys) {
    enum Refusal { notThere = -2104, allBoughtToday = -2102, battleIsOver = -3114 };
    int32_t& bought = raidOf(role.server).bought[role.record.id];
    if (role.record.sceneId != Map_QUNMO) throw Refused{notThere};
    if (!buys) return bought;
    const Battle& battle = *Battle::in(role.server, Map_QUNMO);
    bool isOver = raidOf(role.server).isLordDead || !(battle.isEarly() || battle.isFought());
    if (isOver) throw Refused{battleIsOver};
    if (bought >= terms().i("buff_count")) throw Refused{allBoughtToday};
    int32_t currency = terms()["buff_money"][0].i(), price = terms()["buff_money"][1].i();
    role.get<Bag>().spend(currency, price);
    ++bought;
    return bought;
});

// The attributes that bought inspiration adds, as long as the player is in the scene of the raid. The table has a row
// for each purchase, and no attributes are added before the first one.
const OnStrength inspired([](Role& role) -> const Value& {
    int32_t bought = role.record.sceneId == Map_QUNMO ? raidOf(role.server).bought[role.record.id] : 0;
    return terms()["buff"][bought - 1];
});

}  // namespace raid
