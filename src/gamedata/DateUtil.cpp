/*
 * Writes durations and moments as texts. The duration methods split seconds by division and
 * remainder and build on each other: getShowTime() gives the part below an hour, and
 * getPeriodTimes() puts the hours before it. Names of units come from the language table, through
 * withUnit() and padded(). Moments go through Calendar instead and are in milliseconds.
 */
#include "gamedata/DateUtil.h"

#include "base/calendar.h"
#include "gamedata/ErrorUtil.h"

namespace {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
enum Unit { Days = 10013, Hours, Minutes, Seconds };  // the numbers of their names in the language table

// withUnit() returns a number with the name of its unit, such as "5分". padded() writes the number with at least two
// digits, and unlessZero() returns "" for 0.
std::string withUnit(int64_t number, Unit unit) { return std::to_string(number) + language(unit); }
std::string padded(int64_t number, Unit unit) { return DateUtil::formatShow(number) + language(unit); }
std::string unlessZero(int64_t number, Unit unit) { return number ? withUnit(number, unit) : ""; }

}  // namespace

std::string DateUtil::formatShow(int64_t number) {
    return number >= 0 && number < 10 ? "0" + std::to_string(number) : std::to_string(number);
}

// Negative durations count as 0. Below an hour the hours are "00", otherwise they aren't padded:
// 125 gives "00:02:05".
std::string DateUtil::getPeriodTimes(int64_t t) {
    t = std::max<int64_t>(t, 0);
    return (t < hour ? "00" : std::to_string(t / hour)) + ":" + getShowTime(t);
}
std::string DateUtil::getPeriodTimes2(int64_t t) {
    return t < day ? getPeriodTimes(t) : withUnit(t / day, Days) + getPeriodTimes(t % day);
}
std::string DateUtil::getPeriodTimes3(int64_t t) {
    if (t >= day) return withUnit(t / day, Days);
    return t >= hour ? withUnit(t / hour, Hours) : getfenMiaoStr(t);
}
std::string DateUtil::getPeriodTimes4(int64_t t) { return formatShow(t / minute) + ":" + formatShow(t % minute); }
// From one day on, rounding down to whole hours drops the minutes: 100000 becomes 97200, which is
// 1 day and 3 hours.
std::string DateUtil::getPeriodTimes5(int64_t t) {
    return t < day ? getPeriodTimes5All(t) : getPeriodTimes5All(t / hour * hour);
}
// Units that are 0 are left out, so 86460 gives 1 day and 1 minute, and less than a minute gives
// "".
std::string DateUtil::getPeriodTimes5All(int64_t t) {
    return unlessZero(t / day, Days) + unlessZero(t % day / hour, Hours) + unlessZero(t % hour / minute, Minutes);
}
// Days appear only from 25 hours on: 86400 is still written as 24 hours and 00 minutes, but 90000
// as 1 day and 1 hour.
std::string DateUtil::getPeriodTimes_b(int64_t t) {
    int64_t hours = t / hour;
    if (hours > 24) return withUnit(hours / 24, Days) + withUnit(hours % 24, Hours);
    if (hours > 0) return withUnit(hours, Hours) + padded(t % hour / minute, Minutes);
    return t >= minute ? padded(t / minute, Minutes) + padded(t % minute, Seconds) : padded(t, Seconds);
}
std::string DateUtil::getShowTime(int64_t t) { return getPeriodTimes4(t % hour); }
std::string DateUtil::getfenMiaoStr(int64_t t) { return padded(t / minute, Minutes) + withUnit(t % minute, Seconds); }

std::string DateUtil::getTimeFormat1(int64_t time) {
    Calendar date(time);
    return std::to_string(date.year) + "-" + formatShow(date.month) + "-" + formatShow(date.day);
}
std::string DateUtil::getTimeFormat2(int64_t time, bool showSeconds) {
    std::string seconds = showSeconds ? ":" + formatShow(Calendar(time).seconds) : "";
    return std::to_string(Calendar(time).year) + "-" + getTimeFormat3(time) + seconds;
}
std::string DateUtil::getTimeFormat3(int64_t time) {
    Calendar date(time);
    return formatShow(date.month) + "-" + formatShow(date.day) + " " + formatShow(date.hours) + ":" +
           formatShow(date.minutes);
}
// Compares the written dates, year included, so the time of day doesn't matter.
bool DateUtil::isOneDay(int64_t time, int64_t other) { return getTimeFormat1(time) == getTimeFormat1(other); }

std::string DateUtil::getShijianTime(int32_t hhmm) { return std::to_string(hhmm / 100) + ":" + formatShow(hhmm % 100); }
std::string DateUtil::weekDayName(int32_t day) {
    constexpr int32_t monday = 180171;
    // The names start with Monday, so the shift puts Sunday last: 0 becomes 6, and 1 becomes 0. A
    // 7 also gives Sunday.
    return language(monday + (day + 6) % 7);
}
