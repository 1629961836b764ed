// Treasure maps: a map names a place in the dragon city, where the player digs and finds a cave. It has chests, the
// first of which are free.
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

enum Refusal { wrongScene = 103121, failed = -1 };
constexpr int32_t dungeon = 21000;     // the cave
constexpr int32_t cave = dungeon + 1;  // its scene

struct Treasures {
    static constexpr const char* saved = "treasuremaps";
    template <class S> void body(S& s) { s(places); }

    std::map<int32_t, int32_t> places;  // by kind of map: the place that it names, until the player has found the cave
    int32_t dug = 0;                    // the map with which the player has found a cave that he hasn't entered yet
    int32_t grade = 0;                  // the grade of the map that has led into this cave, from 1 to 3
    std::vector<int32_t> opened;        // the chests that were opened in this cave
};

// The treasure map in a slot of the bag. The command is refused if something else is there.
const ItemRecord& mapAt(Role& role, int32_t seq) {
    const ItemRecord& map = role.get<Bag>().at(seq);
    if (!ItemUses::treasureGrade(map.cid)) throw Refused{failed};
    return map;
}

// Reads a map, which is only possible in the dragon city, and tells the client the place that it names. The place is
// chosen at random, and stays the same for maps of this kind until the player has found the cave.
const OnCommand read(readTreasureMap, [](Role& role, OwnSlot slot) {
    int32_t seq = slot.told;
    const ItemRecord& map = mapAt(role, seq);
    constexpr int32_t sceneRow = 25;
    int32_t dragonCity = table("fight_sundry")[sceneRow][0].i();
    if (role.record.sceneId != dragonCity) throw Refused{wrongScene};
    int32_t& place = role.get<Treasures>().places[map.cid];
    if (!place) place = 1 + pick(table("treasure")["info"].size());
    return TreasureSpot{seq, place};
});

// Digs at the place that the map names. The client then enters the cave.
const OnCommand dig(digForTreasure, [](Role& role, const TreasureDig& wanted) {
    auto& treasures = role.get<Treasures>();
    const ItemRecord map = mapAt(role, wanted.bagIndex);
    const Value& place = table("treasure")["info"][treasures.places[map.cid]]["map_position"];
    if (place.isNull()) throw Refused{wrongScene};
    int32_t scene = place[0].i();
    Cell cell{place[2].i(), place[3].i()};
    bool isThere = role.record.sceneId == scene && Scene::isNear(role.get<Player>().cell(), cell, 1);
    if (!isThere) throw Refused{wrongScene};
    treasures.dug = map.cid;
    return dungeon;
});

// The map is used up when the player enters the cave. Until then he can dig again, for example if the answer was lost
// with his connection.
void enter(Role& role, Scene&) {
    auto& treasures = role.get<Treasures>();
    int32_t map = std::exchange(treasures.dug, 0);
    if (!map || !role.get<Excursion>().pay(dungeon, map, 1)) throw Refused{wrongScene};
    treasures.places.erase(map);
    treasures.grade = ItemUses::treasureGrade(map);
    treasures.opened.clear();
}
// Tells the client which chests are open. Their number determines the price of the next one.
void tellOpenChests(Role& role) {
    int32_t count = 0;
    for (int32_t chest : role.get<Treasures>().opened) {
        ++count;
        role.send(openTreasureChest, TreasureChest{count, chest, 0, {}});
    }
}
const OnDungeon entrance(dungeon, dungeon, {enter, {tellOpenChests}});

// Draws the content of a chest: two different items from the list for this grade of map.
std::vector<TreasureChest::Item> draw(int32_t grade) {
    constexpr const char* lists[] = {"putong_baozang", "gaoji_baozang", "chaoji_baozang"};
    constexpr int32_t contentRow = 5;
    std::string list = lists[grade - 1];
    const Value& row = table("treasure")["reward"][contentRow];
    const Value &items = row[list], &counts = row[list + "_count"];
    std::vector<TreasureChest::Item> content;
    for (int32_t place : pickSome(items.size(), 2)) content.push_back({items[place].i(), counts[place].i()});
    return content;
}

// The row with the price of the chest that the player opens next. Null if all chests are open. The row of a free chest
// has no price.
const Value& rowOfNextChest(const Treasures& treasures) {
    return table("treasure")["reward"][static_cast<int64_t>(treasures.opened.size()) + 1];
}
// Opens the chest `npc`, gives the player its content and returns it.
std::vector<TreasureChest::Item> openNext(Role& role, int32_t npc) {
    auto& treasures = role.get<Treasures>();
    treasures.opened.push_back(npc);
    auto found = draw(treasures.grade);
    for (const auto& [item, count] : found) role.get<Bag>().give(item, count, Came::Silent);
    return found;
}

// Opens a chest beside the player. If it isn't free, `pays` says whether he agrees to pay its price.
const OnCommand open(openTreasureChest, [](Role& role, int32_t pays, int32_t npc) {
    constexpr int reach = 4;
    auto& treasures = role.get<Treasures>();
    auto& bag = role.get<Bag>();
    const Player& player = role.get<Player>();
    const Value& chest = table("scene")[cave]["npc"][npc];
    Cell place{chest.i("posX"), chest.i("posY")};
    bool isInCave = player.scene && player.scene->id == cave && treasures.grade;
    bool isThere = isInCave && !chest.isNull() && Scene::isNear(player.cell(), place, reach);
    bool isOpen = std::ranges::count(treasures.opened, npc) > 0;
    if (!isThere || isOpen) throw Refused{failed};
    const Value& price = rowOfNextChest(treasures)["price"];
    if (!bag.hasRoom(2)) throw Refused{Texts::bagFull};
    int32_t currency = price[0].i(), amount = price[1].i();
    bool isPaid = !price.size() || (pays && bag.remove(currency, amount));
    if (!isPaid) throw Refused{failed};
    role.get<Excursion>().earn(dungeon);
    auto found = openNext(role, npc);
    return TreasureChest{static_cast<int32_t>(treasures.opened.size()), npc, amount, found};
});
// When the server ends, a player in the cave gets the content of the other free chests. If he hasn't opened any chest,
// his map is given back instead.
const OnEnd unopened([](Role& role) {
    auto& treasures = role.get<Treasures>();
    auto place = role.get<Excursion>().place();
    bool isInCave = place && place->id == cave;
    if (!isInCave || treasures.opened.empty()) return;
    auto isNextFree = [&] {
        const Value& next = rowOfNextChest(treasures);
        return !next.isNull() && !next["price"].size();
    };
    while (isNextFree()) openNext(role, 0);
});

}  // namespace treasuremaps
