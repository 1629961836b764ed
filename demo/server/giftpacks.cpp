// Gift packs for players who buy ingots: one for the present day of the server, and one for the player's level.
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnActivity.h"
#include "Operations.h"

namespace giftpacks {

using namespace demo;

constexpr int32_t dayPacks = XinHuoDongGanS::XianShiId, levelPacks = XinHuoDongGanS::DengjiId;

bool isIn(const Value& range, int32_t number) { return range[0].i() <= number && number <= range[1].i(); }

// The pack of the day is for players who have bought enough ingots today.
bool isDayPackDue(const Role& role, int32_t, const Value& row) {
    int32_t ingotsToday = valueIn(role.get<Effort>().charged, role.server.date());
    return isIn(row["get_condition1"], role.server.day()) && ingotsToday >= row.i("special_condition");
}
const OnActivity ofDay(dayPacks, {.isDue = isDayPackDue, .isDaily = true});

// The pack for the level is for players who have bought enough ingots since they began to play.
bool isLevelPackDue(const Role& role, int32_t, const Value& row) {
    int32_t ingots = role.get<Effort>().chargedInAll();
    return isIn(row["get_condition1"], role.record.lvl) && ingots >= row.i("special_condition");
}
const OnActivity ofLevel(levelPacks, isLevelPackDue);

// After a purchase of ingots the player's client is told which packs can be claimed now.
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Charged) return;
    role.server.after(1, role, [](Role& role) {
        for (int32_t id : {dayPacks, levelPacks}) tellActivity(role, id);
    });
});

}  // namespace giftpacks
