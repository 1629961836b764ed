#include "features/crossserver/battles/opening.h"

#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "screens/texts.h"

const Value& siegeTerms() { return table("kf_battle")[Map_SangShi]; }
const Value& campTerms() { return table("kf_battle")[MAP_PELMAR_WAR]; }

// Returns a text such as "in 3 days" until the battleground opens for the first time on this server. Afterwards it
// returns the hours of the day, with the week day if the battleground doesn't open today.
std::string openingOf(const Value& terms) {
    constexpr int32_t opensInDays = 215354;
    // A merged server doesn't wait for the first opening, because the battleground was already open before the merger.
    bool hasFirstDay = !DateUtil::isHeOrOpen();
    int32_t daysToFirst = terms.i("kaifu") - DateUtil::openday() - 1;
    if (hasFirstDay && daysToFirst == 1) return language(Texts::tomorrow);
    if (hasFirstDay && daysToFirst > 1) return language(opensInDays, daysToFirst);

    std::string hours = DateUtil::getShijianTime(terms.i("open")) + " - " + DateUtil::getShijianTime(terms.i("close"));
    bool isFirstDay = hasFirstDay && daysToFirst == 0;
    int32_t daysToNext = isFirstDay ? 0 : daysUntil(terms["open_day"], 0);
    if (!daysToNext) return hours;
    return DateUtil::weekDayName(DateUtil::getwhatDay() + daysToNext) + " " + hours;
}
