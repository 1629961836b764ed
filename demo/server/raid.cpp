// Demons come in waves, and with the last one their lord. Whoever pays is stronger as long as it lasts.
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
    int32_t wave = 0, next = 0;  // when it comes, in seconds
    bool isLordDead = false;
    std::map<int64_t, int32_t> bought;
};
Raid& raidOf(Server& server) { return server.get<Raid>(); }
const Value& terms() { return table("battle")[Map_QUNMO]; }
const Value& waves() { return terms()["waves"]; }
int32_t lord() { return terms().i("flag_id"); }

Battlefield::Waves state(Server& server) {
    return {std::max(raidOf(server).wave, 1), static_cast<int32_t>(waves().size()), raidOf(server).next};
}

Maybe<Monster> lordIn(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* demon = thing->as<Monster>(); demon && demon->record.cid == lord()) return demon;
    return nullptr;
}

// To those who are there, wherever they are.
void come(Battle& battle) {
    Raid& raid = raidOf(battle.server);
    if (raid.isLordDead) return battle.finish();
    auto scene = battle.server.world.scene(Map_QUNMO);
    scene->refills = false;  // a wave comes only once
    std::vector<Player*> foes;
    battle.each([&](Role& role) { foes.push_back(&role.get<Player>()); });
    auto last = static_cast<int32_t>(waves().size());
    if (raid.wave == last && !lordIn(*scene)) {
        --raid.wave;
        raid.next = 0;
    }  // the server has begun anew behind him
    if (battle.server.seconds() < raid.next || raid.wave == last || foes.empty()) return;
    const Value& coming = waves()[raid.wave++];
    raid.next = battle.server.seconds() + terms().i("inv_time");
    for (Player* foe : foes) foe->role.send(newRaidState, state(battle.server), 1);
    for (int32_t i = 0; i < coming.i("num"); ++i) {
        Player& foe = *foes[static_cast<size_t>(i) % foes.size()];
        Cell place = scene->openNear({foe.px + 5 - i % 3, foe.py - 4 + i / 3 * 2});
        provoke(scene->spawn(coming.i("monster"), place), foe);
    }
}

void end(Battle& battle) {
    enum End : int32_t { HeldOff = 9, LordIsDead };
    battle.rewardPlaces();
    int32_t how = raidOf(battle.server).isLordDead ? LordIsDead : HeldOff;
    battle.each([&](Role& role) { battle.tellEnd(role, how); });
    battle.clear();
}

int32_t lifeOfLord(Server& server) {
    if (auto demon = lordIn(*server.world.scene(Map_QUNMO))) return static_cast<int32_t>(demon->hp);
    return raidOf(server).isLordDead ? 0 : table("robot")[lord()]["property"][0].i();
}

const OnBattle raid({.scene = Map_QUNMO,
                     .activity = 65,
                     .begin =
                         [](Battle& battle) {
                             raidOf(battle.server) = {};
                             raidOf(battle.server).next = battle.begins;
                         },
                     .second = come,
                     .end = end,
                     .look =
                         [](Battle& battle, Role& role, Battlefield::Phase&, BattleRanks&) {
                             auto& boards = role.get<Boards>();
                             boards.show(newRaidState, std::pair(state(battle.server), 0));
                             boards.show(newLordLife, lifeOfLord(battle.server));
                         }});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && monster == lord()) raidOf(role.server).isLordDead = true;
});

const OnCommand inspire(inspireFighters, [](Role& role, int32_t buys) {
    enum Refusal { notThere = -2104, noneLeft = -2102, battleOver = -3114 };
    int32_t& bought = raidOf(role.server).bought[role.record.id];
    if (role.record.sceneId != Map_QUNMO) throw Refused{notThere};
    if (!buys) return bought;
    const Battle& battle = *Battle::in(role.server, Map_QUNMO);
    if (raidOf(role.server).isLordDead || !(battle.isEarly() || battle.isFought())) throw Refused{battleOver};
    const Value& price = terms()["buff_money"];
    if (bought >= terms().i("buff_count")) throw Refused{noneLeft};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    ++bought;
    return bought;
});

const OnStrength inspired([](Role& role) -> const Value& {
    int32_t bought = role.record.sceneId == Map_QUNMO ? raidOf(role.server).bought[role.record.id] : 0;
    return terms()["buff"][bought - 1];
});

}  // namespace raid
