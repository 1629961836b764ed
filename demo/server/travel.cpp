// Fast travel: stations take the player to other scenes for a price, and he can fly to any place that he could reach on
// foot.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "gamedata/neededPower.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace travel {

using namespace demo;

constexpr int32_t noSuchPlace = -1010;

// The cell itself, or a cell beside it if an NPC stands there.
Cell besidePeople(const Scene& scene, Cell cell) {
    for (const Value::Field& npc : scene.row()["npc"].fields())
        if (Cell{npc.value.i("posX"), npc.value.i("posY")} == cell) return {cell.x + 2, cell.y + 2};
    return cell;
}

// Takes the price for travelling to a scene, or checks the condition for it. `code` tells what is needed: an item, a
// currency, a privilege level, a VIP level, or, if it is 0, a number of treasure hunts this week. `amount` is the price
// or the needed level or number. Returns false if the player can't pay, or doesn't meet the condition. All other codes
// are conditions that only the client checks.
bool payAt(Role& role, int32_t scene, int32_t code, int32_t amount) {
    constexpr int32_t privilege = 104, vip = 105, bossScrolls = 18, firstItem = 200000000, currencies = 7;
    if (code == privilege) return role.record.tequanLvl >= amount;
    if (code == vip) return role.record.vip >= amount;
    if (!code) return amount <= 0 || (*OnSpecial::find(XinHuoDongGanS::TreasureHunts))(role) >= amount;
    bool isCurrency = code > 0 && code < currencies;
    bool isPrice = isCurrency || code >= firstItem || code == bossScrolls;
    if (!isPrice) return true;
    return amount <= 0 || role.get<Excursion>().pay(scene, code, amount);
}

// Takes the price of a station, or its second price if the player can't pay the first one. Returns false if he can't
// pay either price, if his combat power is too low, or if the station isn't open yet. The needed combat power depends
// on the day of the server, which is counted from the merge if the server was merged.
bool payToll(Role& role, const Value& station, int32_t index) {
    int32_t mergeDay = role.server.mergeDay(), day = mergeDay ? mergeDay : role.server.day();
    bool isOpen = mergeDay || day >= station.i("kaifu_zhihou");
    if (!isOpen || role.record.zhandou < neededPower(station, day - 1, mergeDay)) return false;
    int32_t scene = station["scene"][index].i();
    bool isPaid = payAt(role, scene, station["type1"][index].i(), station["type1_num"][index].i());
    if (isPaid || !station["type2"].size()) return isPaid;
    return payAt(role, scene, station["type2"][index].i(), station["type2_num"][index].i());
}

// Takes the player to the scene that the station lists at `index`. If no cell is given he arrives at the entrance of
// the scene. He pays only if he isn't in this scene yet, and only after the check whether he may enter it.
void travelBy(Role& role, const Value& station, int32_t index, Cell cell = {}) {
    Player& player = role.get<Player>();
    int32_t scene = station["scene"][index].i();
    bool isThere = player.scene && player.scene->id == scene;
    auto to = isThere ? player.scene->shared_from_this() : role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    if (!isThere) {
        to->admit(role);
        if (!payToll(role, station, index)) throw Refused{Texts::mayNotGo};
    }
    if (cell == Cell{}) {
        const Value& ofStation = station["enter"][index];
        const Value& entrance = ofStation.isNull() ? to->row()["enter"] : ofStation;
        cell = entrance.size() ? Cell{entrance[0].i(), entrance[1].i()} : to->middle();
    }
    player.travel(to, besidePeople(*to, cell));
}
const OnCommand station(flyToStation, [](Role& role, Known<"post"> id, int32_t index, int32_t) {
    travelBy(role, id.row(), index);
    return 0;
});

// Whether the scene belongs to the open country, in which players walk freely: it is a usual scene, and exits lead from
// it to the village, directly or through other scenes. For other scenes the player may have to pay at their entrance.
bool isOpenCountry(int32_t scene) {
    std::vector<int32_t> reachedScenes{scene};
    for (size_t i = 0; i < reachedScenes.size(); ++i)
        for (const Value& exit : table("scene")[reachedScenes[i]]["exits"].items()) {
            int32_t next = exit.i("id");
            if (!has(reachedScenes, next)) reachedScenes.push_back(next);
        }
    return MapUtil::isBaseScene(scene) && has(reachedScenes, int32_t{MAP_VILLAGE});
}

// Whether a player could walk to the scene: it belongs to the open country, or an exit leads there from the open
// country.
bool isReachableOnFoot(int32_t scene) {
    if (isOpenCountry(scene)) return true;
    auto leadsThere = [&](const Value& exit) { return exit.i("id") == scene; };
    return any(table("scene").fields(), [&](const Value::Field& from) {
        return any(from.value["exits"].items(), leadsThere) && isOpenCountry(from.key.i());
    });
}

// Flies to a cell. Flying is free on this server. But if a station leads to the scene, the player pays the price of the
// station, and otherwise he must be able to reach the scene on foot. Within a battle or a dungeon nobody can fly, so
// that he can't escape from others.
const OnCommand fly(flyToPlace, [](Role& role, int32_t scene, int16_t x, int16_t y, int32_t) {
    bool isThere = role.record.sceneId == scene;
    if (isThere && !MapUtil::isBaseScene(scene)) throw Refused{Texts::mayNotGo};
    for (const Value::Field& station : table("post").fields()) {
        const Value& scenes = station.value["scene"];
        for (int32_t i = 0; i < static_cast<int32_t>(scenes.size()); ++i)
            if (scenes[i].i() == scene) return travelBy(role, station.value, i, {x, y});
    }
    if (!isThere && !isReachableOnFoot(scene)) throw Refused{Texts::mayNotGo};
    Value freeStation = Value::object({{"scene", std::vector<Value>{scene}}});  // a station without a price
    travelBy(role, freeStation, 0, {x, y});
});

}  // namespace travel
