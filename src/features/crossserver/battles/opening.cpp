#include "features/crossserver/battles/opening.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ErrorUtil.h"

std::string openingOf(const Value& terms) {
    constexpr int32_t tomorrow = 215353, later = 215354;
    std::string window = DateUtil::getShijianTime(terms.i("open")) + " - " + DateUtil::getShijianTime(terms.i("close"));
    int32_t wait = DateUtil::isHeOrOpen() ? -1 : terms.i("kaifu") - DateUtil::openday() - 1;
    if (wait > 0) return wait == 1 ? language(tomorrow) : language(later, wait);
    const Value& days = terms["open_day"];
    int32_t today = DateUtil::getwhatDay();
    if (wait == 0 || !days.size() || any(days.items(), [&](const Value& day) { return day == today; })) return window;
    int32_t next = days[0].i();
    for (int i = static_cast<int>(days.size()) - 1; i >= 0; --i)
        if (days[i].i() > today) next = days[i].i();
    return DateUtil::weekDayName(next) + " " + window;
}
