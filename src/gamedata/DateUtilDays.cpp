/*
 * Counts days and seconds from the server's opening and merge, whose dates openData() takes from
 * the session. A date is a number such as 20240131. start() and since() turn it into seconds,
 * while Calendar and dateText() take milliseconds, hence the factors of 1000.
 */
#include "config/GlobalConfig.h"
#include "gamedata/dateText.h"
#include "gamedata/DateUtil.h"
#include "script/session.h"

namespace {

constexpr int64_t oneDay = 86400;

struct Dates : Owner {
    OpenData data;
};

int64_t now() { return GlobalConfig::serverSeconds(); }
// start() returns the time at which a date begins, and since() how many seconds have passed since then. Both return 0
// for the date 0.
int64_t start(int32_t date) { return date ? dayStart(date) / 1000 : 0; }
int64_t since(int32_t date) { return date ? now() - start(date) : 0; }

// The date of the merge, or that of the opening if the server wasn't merged.
int32_t mergeOrOpening() {
    return DateUtil::isHeOrOpen() ? DateUtil::openData().hedate : DateUtil::openData().opendate;
}

}  // namespace

OpenData& DateUtil::openData() { return session<Dates>().data; }

int32_t DateUtil::kfDayNum() { return static_cast<int32_t>(opedDayNum() / oneDay); }
int32_t DateUtil::hfDayNum() { return isHeOrOpen() ? MbKfday(openData().hedate) : 0; }
int32_t DateUtil::openday() { return static_cast<int32_t>(since(mergeOrOpening()) / oneDay); }
// The result is in seconds; kfDayNum() divides it into days.
int64_t DateUtil::opedDayNum() { return since(openData().opendate); }
int64_t DateUtil::getOpenD() { return start(openData().opendate); }
// Future dates and the date 0 also give 1.
int32_t DateUtil::MbKfday(int32_t date) { return static_cast<int32_t>(std::max<int64_t>(since(date) / oneDay, 0)) + 1; }

int32_t DateUtil::actDateNum(int64_t from, int64_t end) {
    Calendar first(from * 1000);
    // Days change at midnight: an event that starts at 18:00 is on day 2 at 01:00 the next
    // morning.
    int64_t elapsed = since(first.year * 10000 + first.month * 100 + first.day);
    // A negative `elapsed` has to be ruled out here, because -3600 / 86400 is 0 and would give day
    // 1.
    bool isRunning = elapsed >= 0 && now() <= end;
    return isRunning ? static_cast<int32_t>(elapsed / oneDay) + 1 : -1;
}

std::string DateUtil::hefuOpen(int32_t days, bool isMerge) {
    int32_t firstDate = isMerge ? mergeOrOpening() : openData().opendate;
    if (!firstDate) return "";
    return dateText((start(firstDate) + std::max(days, 0) * oneDay) * 1000);
}

int64_t DateUtil::shenyutimeNums(int32_t today, int32_t last) { return (last - today + 1) * oneDay - getMiaoNum(); }
int64_t DateUtil::getXiaofeiTimeByDay(int32_t last, bool isMerge) {
    // kfDayNum() counts from 0, so 1 is added to make it match hfDayNum().
    return shenyutimeNums(isMerge ? hfDayNum() : kfDayNum() + 1, last);
}

int32_t DateUtil::getwhatDay() { return GlobalConfig::getDate().weekDay; }
// Counts down through the week: weekDay 1 gives 7, 6 gives 2 and 0 gives 1.
int32_t DateUtil::getDayLong() { return 7 - (getwhatDay() + 6) % 7; }
int32_t DateUtil::getTimeMofangStr() {
    Calendar date = GlobalConfig::getDate();
    return date.year + date.month + date.day;
}
