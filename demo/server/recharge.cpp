// Recharging: buying ingots. This server gives them without payment, and counts them for the rewards of activities.
#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "OnActivity.h"
#include "OnOrder.h"
#include "Pass.h"
#include "Recharged.h"
#include "Scene.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace demo {

namespace recharges {

using All = XinHuoDongGanS;

const OnOrder order("recharge", [](Role& role, const OnOrder::Numbers& numbers) {
    constexpr int32_t mostInAll = 1'000'000;  // limits the number of rewards, each of which is saved separately
    recharge(role, std::min(numbers[0], mostInAll - role.get<Recharged>().all()));
});
// Gives the player the state of each privilege level that he has. The client shows these states as cards.
void carryCards(Role& role) {
    constexpr int32_t forever = 63'072'000;  // two years in seconds; the client shows no end for such a long time
    auto& player = role.get<Player>();
    for (int32_t level = 0; level < role.record.tequanLvl; ++level) {
        int32_t card = table("VIP")["vip_month"][level].i("buff_id");
        if (card) affect(player, card, 1, forever, player);
    }
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) carryCards(role);
});
// Raises the privilege level if the player has bought enough ingots in all.
void raisePrivilege(Role& role) {
    constexpr int32_t privilegeChanged = 4;  // the message appearanceChanged reports this kind of change
    int32_t level = 0;
    for (const Value& row : table("VIP")["vip_month"].items())
        if (role.get<Recharged>().all() >= row["gold_tote"][0].i()) ++level;
    if (level <= role.record.tequanLvl) return;
    role.record.tequanLvl = level;
    auto& player = role.get<Player>();
    player.tell(appearanceChanged, role.record.id, privilegeChanged, level);
    carryCards(role);
    gainPassExp(role, 0);  // the privilege may have unlocked the second rewards of the battle pass
}
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    if (deed != Deed::Charged) return;
    role.get<Recharged>().days[role.server.date()] += ingots;
    raisePrivilege(role);
    tellActivities(role);
});

const OnSpecial today(All::RechargedToday, [](Role& role) { return role.get<Recharged>().today(); });
const OnSpecial sinceOpening(All::RechargedSinceOpening, [](Role& role) { return role.get<Recharged>().all(); });
const OnSpecial sinceMerge(All::RechargedSinceMerge, [](Role& role) { return role.get<Recharged>().sinceMerge(); });

}  // namespace recharges

int32_t Recharged::today() const {
    auto day = days.find(role.server.date());
    return day == days.end() ? 0 : day->second;
}

int32_t Recharged::since(int32_t date) const {
    int32_t sum = 0;
    for (const auto& [day, ingots] : days)
        if (day >= date) sum += ingots;
    return sum;
}
int32_t Recharged::sinceMerge() const {
    int32_t day = role.server.mergeDay();
    return day ? since(role.server.date() - day + 1) : 0;
}

int32_t Recharged::daysOf(int32_t least) const {
    return static_cast<int32_t>(std::ranges::count_if(days, [&](const auto& day) { return day.second >= least; }));
}

void recharge(Role& role, int32_t ingots) {
    if (ingots <= 0) return;
    role.get<Bag>().give(1, ingots, Came::Reward);
    did(role, Deed::Charged, 1, ingots);
}

}  // namespace demo
