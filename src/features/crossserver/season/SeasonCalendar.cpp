#include "features/crossserver/season/SeasonCalendar.h"

#include "base/calendar.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"

#include <algorithm>

const Value& SeasonCalendar::terms() { return table("kf_battle")[Map_Saiji]; }

// The knockout begins on the first of its week days behind the last day of points.
SeasonCalendar::SeasonCalendar(int64_t now) {
    constexpr int32_t week = 7;
    Calendar date(now);
    day = date.day;
    month = date.year * 12 + date.month;
    clock_ = date.hours * 100 + date.minutes;
    int32_t last = terms().i("jifen_day"), weekDay = date.weekDay + last - day;
    knockoutDay = last + 1 + ((terms().i("taotai_day") - weekDay - 1) % week + week) % week;
}

SeasonCalendar::Phase SeasonCalendar::getState() const {
    if (day <= terms().i("ready_day")) return SignUp;
    if (day <= terms().i("jifen_day")) return Points;
    if (day < knockoutDay) return Preparation;
    return day <= knockoutDay + 3 ? Knockout : Over;
}
int32_t SeasonCalendar::getTaotaiday() const {
    if (day <= terms().i("ready_day")) return 0;
    return day <= terms().i("jifen_day") ? 1 : day - knockoutDay;
}
bool SeasonCalendar::isJueSai() const {
    return (day == knockoutDay + 2 && isAfterClose()) || (day == knockoutDay + 3 && !isAfterClose());
}
bool SeasonCalendar::isOver() const { return day > knockoutDay + 3 || (day == knockoutDay + 3 && isAfterClose()); }
bool SeasonCalendar::isShowPaiMing() const { return day < knockoutDay || (day == knockoutDay && !isAfterClose()); }
bool SeasonCalendar::hasPaiHang() const {
    int32_t first = terms().i("ready_day") + 1;
    return day > first || (day == first && clock_ >= terms().i("open"));
}
bool SeasonCalendar::hasBracket() const {
    int32_t last = terms().i("jifen_day");
    return day > last || (day == last && isAfterClose());
}
int32_t SeasonCalendar::roundsOver() const { return std::clamp(day - knockoutDay + isAfterClose(), 0, 4); }
