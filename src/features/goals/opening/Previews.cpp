/*
 * Works out which table rows are still locked for the player, by level and by server day, and how
 * long the wait is.
 */
#include "features/goals/opening/Previews.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"

const std::vector<Value>& Previews::all() {
    // Filled on first use and then kept; while it is empty, each call reads the table again.
    static std::vector<Value> rows;
    if (!rows.empty()) return rows;
    for (int32_t id : rowIds(table("kaiqitishi"))) rows.push_back(table("kaiqitishi")[id]);
    return rows;
}

int Previews::daysLeft(const Value& row) {
    // With time 5 and openday() 2, 2 days are left. A day that has passed gives a negative number,
    // which becomes 0 below.
    int32_t kind = row.i("time_type"), left = row.i("time") - DateUtil::openday() - 1;
    bool counts = kind == 1 ? !DateUtil::isHeOrOpen() : kind && row.i("type") == 2 && DateUtil::isHeOrOpen();
    return counts ? std::max(0, left) : 0;
}

int64_t Previews::secondsLeft(const Value& row) {
    constexpr int64_t day = 86400;
    return daysLeft(row) ? daysLeft(row) * day - DateUtil::getMiaoNum() : 0;
}

bool Previews::isLocked(const Value& row) { return myself().uselvl() < row.i("show_level") || daysLeft(row) > 0; }

int Previews::next() {
    for (size_t i = 0; i < all().size(); ++i)
        if (isLocked(all()[i])) return static_cast<int>(i);
    return -1;
}
