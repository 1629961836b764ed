#include "features/tasks/escort/escort.h"

#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"

// Newer tables have a part "single" with these rules, and another one for the escorts of guilds. In older tables there
// are only the rules for a single player.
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
