/*
 * Works out which rows, factor, count or price apply to a given day, experience or number of
 * purchases. The results come from the arguments, except that left() asks DateUtil for the present
 * day.
 */
#include "gamedata/Period.h"

#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"

#include <algorithm>

// Returns the first group of rows whose range of days contains `day`, or else the last group.
const Value& Period::rows(const Value& groups, int32_t day) {
    const Value::Field* current = nullptr;  // the first group whose range contains the day
    const Value::Field* last = nullptr;
    for (const Value::Field& group : groups.fields()) {
        int32_t id = group.key.i();
        const Value& days = group.value[0]["open_day"];
        bool containsDay = days[0].i() <= day && day <= days[1].i();
        // Ids are compared, so the order of the fields doesn't matter: where ranges overlap, the
        // lowest id wins.
        if (containsDay && (!current || id < current->key.i())) current = &group;
        if (!last || id > last->key.i()) last = &group;
    }
    // Static, because a reference to it is returned.
    static const Value none;
    if (current) return current->value;
    return last ? last->value : none;
}

int32_t Period::length(const Value& rows) {
    const Value& days = rows[0]["open_day"];
    // Both ends count, so days 8 to 14 give 7. The minimum of 1 keeps the result usable as a
    // divisor in dayOf().
    return std::max(days[1].i() - days[0].i() + 1, 1);
}

int64_t Period::left(int32_t length) { return DateUtil::shenyutimeNums(dayOf(DateUtil::Mydays(), length), length); }

double Period::rate(const Value& rates, const Value& days, int32_t day) {
    constexpr double whole = 10000;  // rates are in hundredths of a percent
    for (int64_t i = 0; i < std::ssize(days.items()); ++i) {
        bool containsDay = days[i][0].i() <= day && day <= days[i][1].i();
        if (containsDay) return rates[i].d() / whole;
    }
    return 1;
}

Value Period::scaled(const Value& counts, const Value& row, int32_t day) {
    return MoreUtil::times(counts, rate(row["double"], row["kaifuday"], day));
}

int32_t Period::reached(const Value& rows, int64_t exp) {
    auto isNotReached = [exp](const Value& row) { return static_cast<double>(exp) < row.d("exp"); };
    // The rows must be sorted by rising "exp": for 0, 100 and 300, an experience of 150 stops at
    // index 2, which is also the count.
    return static_cast<int32_t>(std::ranges::find_if(rows.items(), isNotReached) - rows.items().begin());
}

int32_t Period::price(const Value& prices, int32_t bought) {
    // With three prices, bought = 5 gives index 2.
    return prices[std::min<int64_t>(bought, std::ssize(prices.items()) - 1)].i();
}
