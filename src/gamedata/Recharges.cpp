#include "gamedata/Recharges.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "session/session.h"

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

bool anyDay(bool (*holds)(int32_t state)) {
    const auto& all = session<All>();
    return all.ActivityHave(All::dayChongzhiId) && any(Recharges::dayRows(), [&](const All::Row& row) {
               return holds(all.stateOf(All::dayChongzhiId, row.kindex));
           });
}

const ActivityRule daily(All::dayChongzhiId, &Recharges::meiczBoo);
const ActivityRule fund(All::tzilc, [] { return false; });  // it shines where it is shown
const ActivityRule sinceMerge(All::hefuLjCz, [] {
    const auto& all = session<All>();
    return any(All::ChangeHeFu(all.getOtherHDArr(All::hefuLjCz), all.special(All::MergeNumber, 1)),
               [&](const All::Row& row) { return all.stateOf(All::hefuLjCz, row.kindex) == State::Claimable; });
});

}  // namespace

int32_t Recharges::getCzLength() {
    std::vector<int32_t> days;
    for (const Value& row : dailyRows().items())
        if (!has(days, row.i("days"))) days.push_back(row.i("days"));
    return static_cast<int32_t>(days.size());
}

All::Rows Recharges::dayRows() {
    int32_t today = DateUtil::openday() + 1;
    if (!any(dailyRows().items(), [&](const Value& row) { return row.i("days") == today; })) today = getCzLength();
    All::Rows rows;
    for (const Value& row : dailyRows().items())
        if (row.i("days") == today) rows.push_back({row, static_cast<int32_t>(rows.size())});
    return rows;
}

bool Recharges::meiczBoo() {
    return anyDay([](int32_t state) { return state == State::Claimable; });
}
bool Recharges::dayChongZhi() {
    return anyDay([](int32_t state) { return state < State::Taken; });
}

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

All::Rows Recharges::getLicaiTouData(int32_t line) { return rowsWith(All::tzilc, "special_condition", line + 1); }

bool Recharges::isBought(int32_t line) {
    All::Rows rows = getLicaiTouData(line);
    return !rows.empty() && session<All>().stateOf(All::tzilc, rows[0].kindex) >= State::Taken;
}

bool Recharges::isLineDue(int32_t line) {
    const auto& all = session<All>();
    All::Rows rows = getLicaiTouData(line);
    int32_t reached = rows.empty() ? 0 : all.stateOf(All::tzilc, rows[0].kindex) - 1;
    if (reached < 1 || reached > static_cast<int32_t>(rows.size())) return false;
    return all.stateOf(All::tzilc, rows[static_cast<size_t>(reached) - 1].kindex) == State::Claimable;
}
