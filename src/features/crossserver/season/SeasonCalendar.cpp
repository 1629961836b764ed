/*
 * Works out where a season stands from one moment in time and the season's row in the table. The
 * constructor breaks the time into day, month and clock and computes the first knockout day; the
 * other methods only compare these stored values with the table. An object doesn't move on with
 * time, so a later answer needs a new one.
 */
#include "features/crossserver/season/SeasonCalendar.h"

#include "base/calendar.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"

#include <algorithm>

const Value& SeasonCalendar::terms() { return table("kf_battle")[Map_Saiji]; }

// Finds the first day of the knockout. It is a fixed day of the week, the first one after the last day of the matches
// for points.
SeasonCalendar::SeasonCalendar(int64_t now) {
    constexpr int32_t week = 7;
    Calendar date(now);
    day = date.day;
    month = date.year * 12 + date.month;
    clock_ = date.hours * 100 + date.minutes;
    int32_t lastDayOfPoints = terms().i("jifen_day");
    // This weekday may lie outside one week; the double modulo below also copes with negative
    // differences. With jifen_day 20, taotai_day 6 and today the 15th on weekday 3, it is 9,
    // daysBetween is 4 and the knockout begins on day 25.
    int32_t weekDayOfNextDay = date.weekDay + lastDayOfPoints - day + 1;
    int32_t daysBetween = ((terms().i("taotai_day") - weekDayOfNextDay) % week + week) % week;
    knockoutDay = lastDayOfPoints + 1 + daysBetween;
}

SeasonCalendar::Phase SeasonCalendar::getState() const {
    int32_t dayOfFinal = knockoutDay + 3;
    if (day <= terms().i("ready_day")) return SignUp;
    if (day <= terms().i("jifen_day")) return Points;
    if (day < knockoutDay) return Preparation;
    return day <= dayOfFinal ? Knockout : Over;
}
int32_t SeasonCalendar::getTaotaiday() const {
    if (day <= terms().i("ready_day")) return 0;
    return day <= terms().i("jifen_day") ? 1 : day - knockoutDay;
}
bool SeasonCalendar::isJueSai() const {
    int32_t dayOfFinal = knockoutDay + 3;
    bool isAfterSemifinal = day == dayOfFinal - 1 && isAfterClose();
    return isAfterSemifinal || (day == dayOfFinal && !isAfterClose());
}
bool SeasonCalendar::isOver() const {
    int32_t dayOfFinal = knockoutDay + 3;
    return day > dayOfFinal || (day == dayOfFinal && isAfterClose());
}
bool SeasonCalendar::isShowPaiMing() const { return day < knockoutDay || (day == knockoutDay && !isAfterClose()); }
bool SeasonCalendar::hasPaiHang() const {
    int32_t firstDayOfPoints = terms().i("ready_day") + 1;
    return day > firstDayOfPoints || (day == firstDayOfPoints && clock_ >= terms().i("open"));
}
bool SeasonCalendar::hasBracket() const {
    int32_t lastDayOfPoints = terms().i("jifen_day");
    return day > lastDayOfPoints || (day == lastDayOfPoints && isAfterClose());
}
// The evening's round counts once matches close: with knockoutDay 25, day 26 gives 1 before
// closing and 2 after.
int32_t SeasonCalendar::roundsOver() const { return std::clamp(day - knockoutDay + isAfterClose(), 0, 4); }
