// Activities that celebrate the merge of this server with others (合服).
#include "Bag.h"
#include "Deeds.h"
#include "OnActivity.h"
#include "Recharged.h"
#include "Server.h"

namespace merge {

using namespace demo;

using Activity = XinHuoDongGanS;

// On how many days the player has logged in since the merge.
struct MergeVisits {
    static constexpr const char* saved = "mergevisits";
    int32_t days = 0, last = 0;  // `last` is the date of the last visit
};
void countVisit(Role& role) {
    auto& visits = role.get<MergeVisits>();
    if (role.server.mergeDay() && role.server.updateDay(visits.last)) ++visits.days;
}
bool hasEnoughVisits(const Role& role, int32_t, const Value& row) {
    return role.get<MergeVisits>().days >= row.i("get_condition1");
}
const OnActivity login(Activity::HeFuDengluId, {.isDue = hasEnoughVisits, .begin = countVisit});

constexpr int32_t secondSaleId = 3012;
constexpr ActivityRules soldForIngots{
    .isDue = OnActivity::always, .pay = OnActivity::payIngots, .isForSale = OnActivity::onlySold};
const OnActivity sale(Activity::HeFuTimeId, soldForIngots), secondSale(secondSaleId, soldForIngots);

bool hasBoughtIngots(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().sinceMerge() >= row.i("get_condition1");
}
const OnActivity recharged(Activity::hefuLjCz, hasBoughtIngots);
const OnActivity exchange(Activity::HeFuDuiHuanId, OnActivity::hasItems, OnActivity::handIn);
const OnSpecial merges(Activity::MergeNumber, [](Role& role) { return role.server.mergeDay() ? 1 : 0; });

// Signs are items with one Chinese character each. The player exchanges complete words for rewards. He finds a sign
// with every fifth monster that he kills, one kind after the other.
struct Signs {
    static constexpr const char* saved = "mergesigns";
    int32_t kills = 0;
};
const OnDeed killed([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t firstSign = 250300216, kinds = 4, killsForSign = 5;
    if (deed != Deed::Killed || !isActivityOn(role, Activity::HeFuDuiHuanId)) return;
    int32_t kills = ++role.get<Signs>().kills;
    if (kills % killsForSign != 0) return;
    int32_t kind = kills / killsForSign % kinds;
    role.get<Bag>().give(firstSign + kind);
});

}  // namespace merge
