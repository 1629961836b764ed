#include "gamedata/Recharges.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Offers.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;
using State = XinHuoDong::State;

// Returns the rows with the rewards for buying ingots within a day. Merged servers have other rewards than new ones.
const Value& dailyRows() {
    constexpr int32_t ofNewServers = 1, ofMergedServers = 2;
    return table("recharge_everyday")[DateUtil::isHeOrOpen() ? ofMergedServers : ofNewServers];
}

// Returns the rows of the activity `id` that have the given value in the column `field`.
All::Rows rowsWith(int32_t id, const char* field, int32_t value) {
    All::Rows found;
    for (const All::Row& row : session<All>().getOtherHDArr(id))
        if (row.row.i(field) == value) found.push_back(row);
    return found;
}

bool isClaimable(int32_t state) { return state == State::Claimable; }
bool isLeft(int32_t state) { return state < State::Taken; }

// Whether the player has a reward for today's purchases whose state is accepted by `holds`, which is isClaimable() or
// isLeft().
bool anyOfToday(bool (*holds)(int32_t state)) {
    const auto& all = session<All>();
    if (!all.ActivityHave(All::dayChongzhiId)) return false;
    return any(Recharges::dayRows(),
               [&](const All::Row& row) { return holds(all.stateOf(All::dayChongzhiId, row.kindex)); });
}

// Whether the growth fund has a reward whose state is accepted by `holds`, which is isClaimable() or isLeft(). Only
// tiers that the player has bought are searched.
bool anyOfFund(bool (*holds)(int32_t state)) {
    return any(Recharges::tzYueKa, [holds](int32_t tier) {
        if (!Recharges::istouziBoo(tier)) return false;
        return any(Recharges::getTzDates(tier),
                   [holds](const All::Row& day) { return holds(session<All>().stateOf(All::tzYueKaId, day.kindex)); });
    });
}

const ActivityRule dailyRecharge(All::dayChongzhiId, &Recharges::meiczBoo);
const ActivityRule fund(All::tzilc, [] { return false; });  // its red dot is shown in another window

// Whether the player can take a reward of the activity `id`, which only merged servers have. Some of the rewards can
// only be taken a limited number of times.
template <int32_t id> bool isDueSinceMerge() {
    const auto& all = session<All>();
    return any(all.mergeRows(id), [&](const All::Row& row) {
        bool isLimited = id == All::HeFuTimeId || row.row.i("personal_limit_num");
        bool canTake = !isLimited || Offers::leftOf(id, row) > 0;
        return canTake && all.stateOf(id, row.kindex) == State::Claimable;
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

// The table contains the rewards for each of the first days of a server. On all later days those of the last day are
// used.
All::Rows Recharges::dayRows() {
    int32_t day = DateUtil::openday() + 1;
    bool isInTable = any(dailyRows().items(), [&](const Value& row) { return row.i("days") == day; });
    if (!isInTable) day = getCzLength();
    All::Rows rows;
    for (const Value& row : dailyRows().items())
        if (row.i("days") == day) rows.push_back({row, static_cast<int32_t>(rows.size())});
    return rows;
}

bool Recharges::meiczBoo() { return anyOfToday(isClaimable); }
bool Recharges::dayChongZhi() { return anyOfToday(isLeft); }

Recharges::First Recharges::shouchon() {
    constexpr int32_t rewards = 3;
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(All::XinShouChongId);
    if (!activity) return Over;
    int32_t taken = 0;
    for (int32_t row = 0; row < rewards; ++row) {
        if (activity->stateOf(row) == State::Claimable) return Due;
        if (activity->stateOf(row) == State::Taken) ++taken;
    }
    return taken == rewards ? Over : None;
}

All::Rows Recharges::getLianxuCZArr(int32_t track, int32_t id) {
    All::Rows rows = rowsWith(id, "get_condition1_num", track + 1);
    sortBy(rows, [](const All::Row& row) { return row.row.i("special_condition"); });
    return rows;
}

int32_t Recharges::daysOf(int32_t track, int32_t id) {
    // The server sends the days of all tracks as one number, with two digits for each track: 30502 means 2, 5 and 3
    // days.
    int32_t packed = session<All>().special(id == All::leijiCZId ? All::RechargeDays : All::RechargeDays2);
    if (track == 0) return packed % 100;
    return track == 1 ? packed % 10000 / 100 : packed / 10000;
}

All::Rows Recharges::getLicaiTouData(Card card) { return rowsWith(All::tzilc, "special_condition", card + 1); }

// The server sends the day as the state of the card's first row, plus 1.
int32_t Recharges::dayOf(Card card) {
    All::Rows days = getLicaiTouData(card);
    return days.empty() ? 0 : std::max(0, session<All>().stateOf(All::tzilc, days[0].kindex) - 1);
}

bool Recharges::isCardDue(Card card) {
    All::Rows days = getLicaiTouData(card);
    auto today = static_cast<size_t>(dayOf(card));
    if (!today || today > days.size()) return false;
    return session<All>().stateOf(All::tzilc, days[today - 1].kindex) == State::Claimable;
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
    bool hasAll = !any(tzYueKa, [](int32_t tier) { return !istouziBoo(tier); });
    if (hasAll || !session<All>().ActivityHave(All::tzYueKaId)) return 0;
    int64_t duration = table("activity_info")[All::tzYueKaId].i("duration_elapse");
    return std::max<int64_t>(0, duration - DateUtil::opedDayNum());
}

bool Recharges::tzYueKaBoo() { return timeToInvest() > 0 || anyOfFund(isClaimable); }
bool Recharges::tzYueKaOverBoo() { return timeToInvest() <= 0 && !anyOfFund(isLeft); }
