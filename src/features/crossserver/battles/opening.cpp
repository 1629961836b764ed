#include "features/crossserver/battles/opening.h"

#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "screens/texts.h"

const Value& siegeTerms() { return table("kf_battle")[Map_SangShi]; }
const Value& campTerms() { return table("kf_battle")[MAP_PELMAR_WAR]; }

std::string openingOf(const Value& terms) {
    constexpr int32_t later = 215354;
    std::string window = DateUtil::getShijianTime(terms.i("open")) + " - " + DateUtil::getShijianTime(terms.i("close"));
    int32_t wait = DateUtil::isHeOrOpen() ? -1 : terms.i("kaifu") - DateUtil::openday() - 1;
    if (wait > 0) return wait == 1 ? language(Texts::tomorrow) : language(later, wait);
    int32_t next = wait == 0 ? 0 : daysUntil(terms["open_day"], 0);
    return next ? DateUtil::weekDayName(DateUtil::getwhatDay() + next) + " " + window : window;
}
