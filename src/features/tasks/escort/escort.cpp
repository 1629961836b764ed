#include "features/tasks/escort/escort.h"

#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"

// The rules for the escorts of a single player. Newer tables have a part "single" with them, and another part for the
// escorts of guilds. Older tables only have these rules.
const Value& escortRules() {
    const Value& rules = table("escort");
    return rules["single"].isNull() ? rules : rules["single"];
}

CartAward awardOf(int32_t quality, double factor) {
    constexpr int itemsColumn = 1, countsColumn = 2;
    const Value& cart = escortRules()["car"][quality];
    return {cart[itemsColumn], MoreUtil::times(cart[countsColumn], factor)};
}

CartAward awardOn(int32_t day, int32_t quality, double factor) {
    return awardOf(quality, factor * Period::rate(escortRules()["double"], escortRules()["kaifuday"], day));
}

int32_t escortRate(EscortEnding ending) { return escortRate(ending, DateUtil::OpenTimeStart); }
