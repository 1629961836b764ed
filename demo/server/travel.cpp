#include "Bag.h"
#include "Bosses.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"

namespace travel {

using namespace demo;

constexpr int32_t noSuchPlace = -1010, mayNot = -3608, tooLow = -2101;

// Whoever comes to see somebody stands before him, not in his place.
Cell besidePeople(const Scene& scene, Cell cell) {
    for (const Value::Field& npc : scene.row()["npc"].fields())
        if (Cell{npc.value.i("posX"), npc.value.i("posY")} == cell) return {cell.x + 2, cell.y + 2};
    return cell;
}

void travel(Role& role, int32_t scene, Cell cell) {
    auto to = role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    cell = besidePeople(*to, cell);
    Player& player = role.get<Player>();
    if (player.scene == to.get()) to->place(player, to->openNear(cell));
    else player.travel(to, cell);
}

// Stations take money or things, or those who have achieved something, which the client knows best. Without a code they
// are for whoever has hunted that many treasures in the week.
bool pay(Role& role, int32_t code, int32_t amount) {
    constexpr int32_t vip = 105, bossScrolls = 18, firstItem = 200000000, currencies = 7;
    if (code == vip) return role.record.vip >= amount;
    if (!code) return amount <= 0 || (*OnSpecial::find(XinHuoDongGanS::TreasureHunts))(role) >= amount;
    if (code == bossScrolls) return useBossScrolls(role, amount);
    if (code < 0 || (code >= currencies && code < firstItem)) return true;
    return amount <= 0 || role.get<Bag>().remove(code, amount);
}

// Some have a second price for those who don't meet the first.
bool mayPass(Role& role, const Value& station, int32_t index) {
    if (pay(role, station["type1"][index].i(), station["type1_num"][index].i())) return true;
    return station["type2"].size() && pay(role, station["type2"][index].i(), station["type2_num"][index].i());
}

void pass(Role& role, const Value& station, int32_t index) {
    int32_t scene = station["scene"][index].i();
    auto to = role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    if (!mayPass(role, station, index)) throw Refused{mayNot};
    const Value& own = station["enter"][index];
    const Value& enter = own.isNull() ? to->row()["enter"] : own;
    travel(role, scene, enter.size() ? Cell{enter[0].i(), enter[1].i()} : Cell{to->grid.xLen / 2, to->grid.yLen / 2});
}
const OnCommand station(100132, [](Role& role, int32_t id, int32_t index, int32_t) {
    pass(role, table("post")[id], index);
    return 0;
});

// To wherever he could walk: nobody sells shoes that fly here. Who names no place comes in as through a station, and
// pays what that takes.
const OnCommand fly(100141, [](Role& role, int32_t scene, int16_t x, int16_t y, int32_t) {
    if (table("scene")[scene].i("lvl") > role.record.lvl) throw Refused{tooLow};
    if (x || y) return travel(role, scene, {x, y});
    for (const Value::Field& station : table("post").fields())
        for (int32_t i = 0; i < static_cast<int32_t>(station.value["scene"].size()); ++i)
            if (station.value["scene"][i].i() == scene) return pass(role, station.value, i);
    pass(role, Value::object({{"scene", std::vector<Value>{scene}}}), 0);
});

}  // namespace travel
