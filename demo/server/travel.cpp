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

// Whoever comes to see somebody stands before him, not in his place.
Cell besidePeople(const Scene& scene, Cell cell) {
    for (const Value::Field& npc : scene.row()["npc"].fields())
        if (Cell{npc.value.i("posX"), npc.value.i("posY")} == cell) return {cell.x + 2, cell.y + 2};
    return cell;
}

// Stations take money or things, or those who have achieved something, which the client knows best. Without a code they
// are for whoever has hunted that many treasures in the week.
bool pay(Role& role, int32_t scene, int32_t code, int32_t amount) {
    constexpr int32_t privilege = 104, vip = 105, bossScrolls = 18, firstItem = 200000000, currencies = 7;
    if (code == privilege) return role.record.tequanLvl >= amount;
    if (code == vip) return role.record.vip >= amount;
    if (!code) return amount <= 0 || (*OnSpecial::find(XinHuoDongGanS::TreasureHunts))(role) >= amount;
    if (code < 0 || (code >= currencies && code < firstItem && code != bossScrolls)) return true;
    return amount <= 0 || role.get<Excursion>().pay(scene, code, amount);
}

// Some have a second price for those who don't meet the first, and some open only later.
bool payToll(Role& role, const Value& station, int32_t index) {
    int32_t merged = role.server.mergeDay(), day = merged ? merged : role.server.day();
    if (!merged && day < station.i("kaifu_zhihou")) return false;
    if (role.record.zhandou < neededPower(station, day - 1, merged)) return false;
    int32_t scene = station["scene"][index].i();
    if (pay(role, scene, station["type1"][index].i(), station["type1_num"][index].i())) return true;
    return station["type2"].size() && pay(role, scene, station["type2"][index].i(), station["type2_num"][index].i());
}

// To a cell, or to where one arrives. He pays for another scene only, and once he may come in.
void pass(Role& role, const Value& station, int32_t index, Cell cell = {}) {
    Player& player = role.get<Player>();
    int32_t scene = station["scene"][index].i();
    bool isThere = player.scene && player.scene->id == scene;
    auto to = isThere ? player.scene->shared_from_this() : role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    if (!isThere) to->admit(role);
    if (!isThere && !payToll(role, station, index)) throw Refused{Texts::mayNotGo};
    const Value& own = station["enter"][index];
    const Value& enter = own.isNull() ? to->row()["enter"] : own;
    if (cell == Cell{}) cell = enter.size() ? Cell{enter[0].i(), enter[1].i()} : to->middle();
    player.travel(to, besidePeople(*to, cell));
}
const OnCommand station(flyToStation, [](Role& role, Known<"post"> id, int32_t index, int32_t) {
    pass(role, id.row(), index);
    return 0;
});

// A road leads home. Where none does he has paid at the door, and walks from floor to floor.
bool isOpenCountry(int32_t scene) {
    std::vector<int32_t> reached{scene};
    for (size_t i = 0; i < reached.size(); ++i)
        for (const Value& exit : table("scene")[reached[i]]["exits"].items())
            if (int32_t next = exit.i("id"); !has(reached, next)) reached.push_back(next);
    return MapUtil::isBaseScene(scene) && has(reached, int32_t{MAP_VILLAGE});
}

// From the open country, or by a way that begins there.
bool canWalkTo(int32_t scene) {
    return isOpenCountry(scene) || any(table("scene").fields(), [&](const Value::Field& from) {
               auto leadsThere = [&](const Value& exit) { return exit.i("id") == scene; };
               return any(from.value["exits"].items(), leadsThere) && isOpenCountry(from.key.i());
           });
}

// Nobody sells shoes that fly here. Where a station leads he pays as he does there; else he flies to wherever he could
// walk. In a battle he can be reached by whoever follows him.
const OnCommand fly(flyToPlace, [](Role& role, int32_t scene, int16_t x, int16_t y, int32_t) {
    bool isThere = role.record.sceneId == scene;
    if (isThere && !MapUtil::isBaseScene(scene)) throw Refused{Texts::mayNotGo};
    for (const Value::Field& station : table("post").fields())
        for (int32_t i = 0; i < static_cast<int32_t>(station.value["scene"].size()); ++i)
            if (station.value["scene"][i].i() == scene) return pass(role, station.value, i, {x, y});
    if (!isThere && !canWalkTo(scene)) throw Refused{Texts::mayNotGo};
    pass(role, Value::object({{"scene", std::vector<Value>{scene}}}), 0, {x, y});
});

}  // namespace travel
