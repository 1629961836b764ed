#include "gamedata/Recharges.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Offers.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;
using State = XinHuoDong::State;

// Before the first merge, and after it.
const Value& dailyRows() { return table("recharge_everyday")[DateUtil::isHeOrOpen() ? 2 : 1]; }

All::Rows rowsWith(int32_t id, const char* field, int32_t value) {
    All::Rows found;
    for (const All::Row& row : session<All>().getOtherHDArr(id))
        if (row.row.i(field) == value) found.push_back(row);
    return found;
}

bool isClaimable(int32_t state) { return state == State::Claimable; }
bool isLeft(int32_t state) { return state < State::Taken; }

bool anyDay(bool (*holds)(int32_t state)) {
    const auto& all = session<All>();
    return all.ActivityHave(All::dayChongzhiId) && any(Recharges::dayRows(), [&](const All::Row& row) {
               return holds(all.stateOf(All::dayChongzhiId, row.kindex));
           });
}

// Of the tiers of the growth fund that were bought.
bool anyPaidDay(bool (*holds)(int32_t state)) {
    return any(Recharges::tzYueKa, [holds](int32_t tier) {
        return Recharges::istouziBoo(tier) && any(Recharges::getTzDates(tier), [holds](const All::Row& day) {
                   return holds(session<All>().stateOf(All::tzYueKaId, day.kindex));
               });
    });
}

const ActivityRule dailyRecharge(All::dayChongzhiId, &Recharges::meiczBoo);
const ActivityRule fund(All::tzilc, [] { return false; });  // it shines where it is shown

// Of a merged server only the rows for its number of merges count.
template <int32_t id> bool isDueSinceMerge() {
    const auto& all = session<All>();
    return any(all.mergeRows(id), [&](const All::Row& row) {
        return all.stateOf(id, row.kindex) == State::Claimable &&
               ((id != All::HeFuTimeId && !row.row.i("personal_limit_num")) || Offers::leftOf(id, row));
    });
}
const ActivityRule sinceMerge[] = {ActivityRule(All::hefuLjCz, isDueSinceMerge<All::hefuLjCz>),
                                   ActivityRule(All::HeFuTimeId, isDueSinceMerge<All::HeFuTimeId>),
                                   ActivityRule(All::HeFuDengluId, isDueSinceMerge<All::HeFuDengluId>),
                                   ActivityRule(All::HeFuDuiHuanId, isDueSinceMerge<All::HeFuDuiHuanId>)};

}  // namespace

int32_t Recharges::getCzLength() {
    std::vector<int32_t> days;
    for (const Value& row : dailyRows().items())
        if (!has(days, row.i("days"))) days.push_back(row.i("days"));
    return static_cast<int32_t>(days.size());
}

int32_t Recharges::hidesBelow() { return dailyRows()[0].i("chongzhiyc"); }

All::Rows Recharges::dayRows() {
    int32_t today = DateUtil::openday() + 1;
    if (!any(dailyRows().items(), [&](const Value& row) { return row.i("days") == today; })) today = getCzLength();
    All::Rows rows;
    for (const Value& row : dailyRows().items())
        if (row.i("days") == today) rows.push_back({row, static_cast<int32_t>(rows.size())});
    return rows;
}

bool Recharges::meiczBoo() { return anyDay(isClaimable); }
bool Recharges::dayChongZhi() { return anyDay(isLeft); }

Recharges::First Recharges::shouchon() {
    constexpr int32_t rewards = 3;
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(All::XinShouChongId);
    if (!activity) return Over;
    int32_t taken = 0;
    for (int32_t row = 0; row < rewards; ++row) {
        if (activity->stateOf(row) == State::Claimable) return Due;
        taken += activity->stateOf(row) == State::Taken;
    }
    return taken == rewards ? Over : None;
}

All::Rows Recharges::getLianxuCZArr(int32_t track, int32_t id) {
    All::Rows rows = rowsWith(id, "get_condition1_num", track + 1);
    sortBy(rows, [](const All::Row& row) { return row.row.i("special_condition"); });
    return rows;
}

int32_t Recharges::daysOf(int32_t track, int32_t id) {
    int32_t packed = session<All>().special(id == All::leijiCZId ? All::RechargeDays : All::RechargeDays2);
    return track == 0 ? packed % 100 : track == 1 ? packed % 10000 / 100 : packed / 10000;
}

All::Rows Recharges::getLicaiTouData(Card card) { return rowsWith(All::tzilc, "special_condition", card + 1); }

// The state of a card's first row tells it: 2 on the day of the purchase.
int32_t Recharges::dayOf(Card card) {
    All::Rows days = getLicaiTouData(card);
    return days.empty() ? 0 : std::max(0, session<All>().stateOf(All::tzilc, days[0].kindex) - 1);
}

bool Recharges::isCardDue(Card card) {
    All::Rows days = getLicaiTouData(card);
    auto day = static_cast<size_t>(dayOf(card));
    return day && day <= days.size() && session<All>().stateOf(All::tzilc, days[day - 1].kindex) == State::Claimable;
}

All::Rows Recharges::getTzDates(int32_t tier) {
    All::Rows days = rowsWith(All::tzYueKaId, "special_condition", tier);
    sortBy(days, [](const All::Row& row) { return row.row.i("get_condition1"); });
    return days;
}

bool Recharges::istouziBoo(int32_t tier) {
    All::Rows days = getTzDates(tier);
    return !days.empty() && session<All>().stateOf(All::tzYueKaId, days[0].kindex) >= State::Taken;
}

int64_t Recharges::timeToInvest() {
    if (!session<All>().ActivityHave(All::tzYueKaId) || !any(tzYueKa, [](int32_t tier) { return !istouziBoo(tier); }))
        return 0;
    int64_t lasts = table("activity_info")[All::tzYueKaId].i("duration_elapse");
    return std::max<int64_t>(0, lasts - DateUtil::opedDayNum());
}

bool Recharges::tzYueKaBoo() { return timeToInvest() > 0 || anyPaidDay(isClaimable); }
bool Recharges::tzYueKaOverBoo() { return timeToInvest() <= 0 && !anyPaidDay(isLeft); }
