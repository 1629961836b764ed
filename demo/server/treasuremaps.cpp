// Treasure maps lead to a place of the dragon city. Below it lies a cave with chests, the first of which cost nothing.
#include "Bag.h"
#include "Dungeons.h"
#include "features/welfare/treasuremaps/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUses.h"
#include "Lots.h"
#include "OnCommand.h"
#include "OnEnd.h"
#include "Scene.h"
#include "screens/texts.h"

namespace treasuremaps {

using namespace demo;

enum Refusal { notHere = 103121, failed = -1 };
constexpr int32_t dungeon = 21000;

struct Treasures {
    static constexpr const char* saved = "treasuremaps";
    template <class S> void body(S& s) { s(places); }

    std::map<int32_t, int32_t> places;  // by the kinds of maps, until somebody has dug there
    int32_t dug = 0;                    // the kind of the map by which the cave was found
    int32_t grade = 0;                  // of the one that has led into it
    std::vector<int32_t> opened;        // chests of this cave
};

const ItemRecord& mapAt(Role& role, int32_t seq) {
    const ItemRecord& map = role.get<Bag>().at(seq);
    if (!ItemUses::treasureGrade(map.cid)) throw Refused{failed};
    return map;
}

const OnCommand read(readTreasureMap, [](Role& role, OwnSlot slot) {
    int32_t seq = slot.told;
    const ItemRecord& map = mapAt(role, seq);
    if (role.record.sceneId != table("fight_sundry")[25][0].i()) throw Refused{notHere};
    int32_t& place = role.get<Treasures>().places[map.cid];
    if (!place) place = 1 + pick(table("treasure")["info"].size());
    return TreasureSpot{seq, place};
});

const OnCommand dig(digForTreasure, [](Role& role, const TreasureDig& wanted) {
    auto& own = role.get<Treasures>();
    const ItemRecord map = mapAt(role, wanted.bagIndex);
    const Value& place = table("treasure")["info"][own.places[map.cid]]["map_position"];
    bool isThere = !place.isNull() && role.record.sceneId == place[0].i() &&
                   Scene::isNear(role.get<Player>().cell(), {place[2].i(), place[3].i()}, 1);
    if (!isThere) throw Refused{notHere};
    own.dug = map.cid;
    return dungeon;
});

// Who comes in has used the map. Until then he may dig once more, if he hasn't heard that the cave was there.
void enter(Role& role, Scene&) {
    auto& own = role.get<Treasures>();
    int32_t map = std::exchange(own.dug, 0);
    if (!map || !role.get<Excursion>().pay(dungeon, map, 1)) throw Refused{notHere};
    own.places.erase(map);
    own.grade = ItemUses::treasureGrade(map);
    own.opened.clear();
}
// Which ones are open, and so what the next one costs.
void tell(Role& role) {
    int32_t count = 0;
    for (int32_t chest : role.get<Treasures>().opened)
        role.send(openTreasureChest, TreasureChest{++count, chest, 0, {}});
}
const OnDungeon cave(dungeon, dungeon, {enter, {tell}});

// Two different things of what such maps bring.
std::vector<TreasureChest::Item> draw(int32_t grade) {
    constexpr const char* lists[] = {"putong_baozang", "gaoji_baozang", "chaoji_baozang"};
    std::string list = lists[grade - 1];
    const Value &all = table("treasure")["reward"][5], &items = all[list], &counts = all[list + "_count"];
    std::vector<TreasureChest::Item> found;
    for (int32_t place : pickSome(items.size(), 2)) found.push_back({items[place].i(), counts[place].i()});
    return found;
}

const Value& termsOfNext(const Treasures& own) {
    return table("treasure")["reward"][static_cast<int64_t>(own.opened.size()) + 1];
}
std::vector<TreasureChest::Item> openNext(Role& role, int32_t npc) {
    auto& own = role.get<Treasures>();
    own.opened.push_back(npc);
    auto found = draw(own.grade);
    for (const auto& [item, count] : found) role.get<Bag>().give(item, count, Came::Silent);
    return found;
}

const OnCommand open(openTreasureChest, [](Role& role, int32_t pays, int32_t npc) {
    constexpr int reach = 4;
    auto& own = role.get<Treasures>();
    auto& bag = role.get<Bag>();
    const Player& player = role.get<Player>();
    const Value& chest = table("scene")[dungeon + 1]["npc"][npc];
    bool isThere = player.scene && player.scene->id == dungeon + 1 && !chest.isNull() &&
                   Scene::isNear(player.cell(), {chest.i("posX"), chest.i("posY")}, reach);
    if (!isThere || !own.grade || std::ranges::count(own.opened, npc)) throw Refused{failed};
    const Value& price = termsOfNext(own)["price"];
    if (!bag.hasRoom(2)) throw Refused{Texts::bagFull};
    if (price.size() && (!pays || !bag.remove(price[0].i(), price[1].i()))) throw Refused{failed};
    role.get<Excursion>().earn(dungeon);
    auto found = openNext(role, npc);
    return TreasureChest{static_cast<int32_t>(own.opened.size()), npc, price[1].i(), found};
});
// Who has opened none has his map again.
const OnEnd unopened([](Role& role) {
    auto& own = role.get<Treasures>();
    auto place = role.get<Excursion>().place();
    if (!place || place->id != dungeon + 1 || own.opened.empty()) return;
    while (!termsOfNext(own).isNull() && !termsOfNext(own)["price"].size()) openNext(role, 0);
});

}  // namespace treasuremaps
