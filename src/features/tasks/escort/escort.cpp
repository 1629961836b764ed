#include "features/tasks/escort/escort.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Period.h"

const Value& escortRules() {
    const Value& all = table("escort");
    return all["single"].isNull() ? all : all["single"];
}

CartAward awardOf(int32_t quality, double factor) {
    constexpr double tiny = 1e-6;  // 0.7 of 90 is 63
    const Value& cart = escortRules()["car"][quality];
    Value all = Value::list();
    for (const Value& count : cart[2].items()) all.push(static_cast<int64_t>(count.d() * factor + tiny));
    return {cart[1], all};
}

CartAward awardOn(int32_t day, int32_t quality, double factor) {
    return awardOf(quality, factor * Period::rate(escortRules()["double"], escortRules()["kaifuday"], day));
}

int32_t escortRate(EscortEnding ending) { return escortRate(ending, DateUtil::OpenTimeStart); }
