// Packs for whoever buys ingots: one for the day of the server, and one for his level.
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnActivity.h"
#include "Operations.h"

namespace giftpacks {

using namespace demo;

bool isIn(const Value& range, int32_t number) { return range[0].i() <= number && number <= range[1].i(); }

bool isOfToday(const Role& role, int32_t, const Value& row) {
    return isIn(row["get_condition1"], role.server.day()) &&
           valueIn(role.get<Effort>().charged, role.server.date()) >= row.i("special_condition");
}
const OnActivity ofDay(XinHuoDongGanS::XianShiId, {.isDue = isOfToday, .isDaily = true});
const OnActivity ofLevel(XinHuoDongGanS::DengjiId, [](const Role& role, int32_t, const Value& row) {
    return isIn(row["get_condition1"], role.record.lvl) &&
           role.get<Effort>().chargedInAll() >= row.i("special_condition");
});

const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Charged) return;
    role.server.after(1, role, [](Role& role) {
        for (int32_t id : {XinHuoDongGanS::XianShiId, XinHuoDongGanS::DengjiId}) tellActivity(role, id);
    });
});

}  // namespace giftpacks
