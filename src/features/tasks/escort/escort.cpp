#include "features/tasks/escort/escort.h"

#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"

const Value& escortRules() {
    const Value& all = table("escort");
    return all["single"].isNull() ? all : all["single"];
}

CartAward awardOf(int32_t quality, double factor) {
    const Value& cart = escortRules()["car"][quality];
    return {cart[1], MoreUtil::times(cart[2], factor)};
}

CartAward awardOn(int32_t day, int32_t quality, double factor) {
    return awardOf(quality, factor * Period::rate(escortRules()["double"], escortRules()["kaifuday"], day));
}

int32_t escortRate(EscortEnding ending) { return escortRate(ending, DateUtil::OpenTimeStart); }
