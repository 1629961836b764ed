#include "gamedata/Period.h"

#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"

#include <algorithm>

const Value& Period::rows(const Value& groups, int32_t day) {
    struct Best {
        int32_t id = 0;
        bool isOn = false;
        const Value* rows = nullptr;
    } best;
    for (const Value::Field& group : groups.fields()) {
        const Value& days = group.value[0]["open_day"];
        int32_t id = group.key.i();
        bool isOn = days[0].i() <= day && day <= days[1].i();
        bool isBetter = isOn == best.isOn ? isOn ? id < best.id : id > best.id : isOn;
        if (!best.rows || isBetter) best = {id, isOn, &group.value};
    }
    static const Value none;
    return best.rows ? *best.rows : none;
}

int32_t Period::length(const Value& rows) {
    const Value& days = rows[0]["open_day"];
    return std::max(days[1].i() - days[0].i() + 1, 1);
}

int64_t Period::left(int32_t length) { return DateUtil::shenyutimeNums(dayOf(DateUtil::Mydays(), length), length); }

double Period::rate(const Value& rates, const Value& days, int32_t day) {
    constexpr double hundredths = 10000;  // of a per cent
    for (int64_t i = 0; i < std::ssize(days.items()); ++i)
        if (days[i][0].i() <= day && day <= days[i][1].i()) return rates[i].d() / hundredths;
    return 1;
}

Value Period::scaled(const Value& counts, const Value& row, int32_t day) {
    return MoreUtil::times(counts, rate(row["double"], row["kaifuday"], day));
}

int32_t Period::reached(const Value& rows, int64_t exp) {
    auto isAhead = [exp](const Value& row) { return static_cast<double>(exp) < row.d("exp"); };
    return static_cast<int32_t>(std::ranges::find_if(rows.items(), isAhead) - rows.items().begin());
}

int32_t Period::price(const Value& prices, int32_t bought) {
    return prices[std::min<int64_t>(bought, std::ssize(prices.items()) - 1)].i();
}
