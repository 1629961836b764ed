#include "Bag.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnActivity.h"
#include "OnOrder.h"
#include "Recharged.h"
#include "Server.h"

using namespace demo;

namespace {

using All = XinHuoDongGanS;

int32_t dateOf(const Role& role) { return (role.server.seconds() + 8 * 3600) / 86400; }

const OnOrder order("recharge", [](Role& role, const OnOrder::Numbers& numbers) { recharge(role, numbers[0]); });

const OnSpecial today(All::RechargedToday, [](Role& role) { return role.get<Recharged>().today(); });
const OnSpecial sinceOpening(All::RechargedSinceOpening, [](Role& role) { return role.get<Recharged>().all(); });
const OnSpecial sinceMerge(All::RechargedSinceMerge, [](Role& role) { return role.get<Recharged>().all(); });

}  // namespace

int32_t Recharged::today() const {
    auto day = days.find(dateOf(role));
    return day == days.end() ? 0 : day->second;
}

int32_t Recharged::all() const {
    int32_t sum = 0;
    for (const auto& [day, ingots] : days) sum += ingots;
    return sum;
}

int32_t Recharged::daysOf(int32_t least) const {
    return static_cast<int32_t>(std::ranges::count_if(days, [&](const auto& day) { return day.second >= least; }));
}

void demo::recharge(Role& role, int32_t ingots) {
    if (ingots <= 0) return;
    role.get<Recharged>().days[dateOf(role)] += ingots;
    role.get<Bag>().add(1, ingots, Came::Reward);
    tellActivities(role);
}
