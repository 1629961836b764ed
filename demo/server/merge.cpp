// What celebrates that the server was joined with others.
#include "Bag.h"
#include "Deeds.h"
#include "OnActivity.h"
#include "Recharged.h"
#include "Server.h"

namespace merge {

using namespace demo;

using All = XinHuoDongGanS;

// On how many days the player has come since.
struct MergeVisits {
    static constexpr const char* saved = "mergevisits";
    int32_t days = 0, last = 0;
};
void countVisit(Role& role) {
    auto& visits = role.get<MergeVisits>();
    if (role.server.mergeDay() && role.server.updateDay(visits.last)) ++visits.days;
}
bool hasCome(const Role& role, int32_t, const Value& row) {
    return role.get<MergeVisits>().days >= row.i("get_condition1");
}

const OnActivity login(All::HeFuDengluId, {.isDue = hasCome, .begin = countVisit});
constexpr int32_t clearance = 3012;
constexpr ActivityRules sold{
    .isDue = OnActivity::always, .pay = OnActivity::payIngots, .isForSale = OnActivity::onlySold};
const OnActivity sale(All::HeFuTimeId, sold), secondSale(clearance, sold);
const OnActivity charged(All::hefuLjCz, [](const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().sinceMerge() >= row.i("get_condition1");
});
const OnActivity words(All::HeFuDuiHuanId, OnActivity::hasItems, OnActivity::handIn);
const OnSpecial merges(All::MergeNumber, [](Role& role) { return role.server.mergeDay() ? 1 : 0; });

// Monsters drop the signs, one kind after the other, as long as they can be exchanged.
struct Signs {
    static constexpr const char* saved = "mergesigns";
    int32_t kills = 0;
};
const OnDeed found([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t first = 250300216, kinds = 4, every = 5;
    if (deed != Deed::Killed || !isActivityOn(role, All::HeFuDuiHuanId)) return;
    int32_t kills = ++role.get<Signs>().kills;
    if (kills % every == 0) role.get<Bag>().give(first + kills / every % kinds);
});

}  // namespace merge
