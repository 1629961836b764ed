// Functions of DateUtil that only scripts use: they format times and tell the days of activities.
#include "base/lists.h"
#include "base/number.h"
#include "config/GlobalConfig.h"
#include "gamedata/dateText.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "script/Offer.h"

#include <chrono>

namespace {

constexpr int64_t dayMiao = 86400000;  // milliseconds of a day

// Gives a number at least two digits.
std::string formatted(int64_t number) { return DateUtil::formatShow(number); }
// The whole days in a number of seconds as a text, or "" if there is none.
std::string wholeDays(int64_t seconds) {
    constexpr int32_t days = 10013;
    return seconds < 86400 ? "" : std::to_string(seconds / 86400) + language(days);
}
std::string hoursAndMinutes(int64_t seconds) {
    std::string hours = seconds < 3600 ? "00" : std::to_string(seconds / 3600);
    return hours + ":" + formatted(seconds % 3600 / 60);
}

const OfferAs periods[] = {
    {"DateUtil.getPeriodTime_5",
     [](int64_t t) { return t < 3600 ? language(10255, t / 60) : language(10292, t / 3600, t % 3600 / 60); }},
    {"DateUtil.getPeriodTimes1", wholeDays},
    {"DateUtil.getPeriodTimes16", hoursAndMinutes},
    {"DateUtil.getPeriodTimes6", [](int64_t t) { return wholeDays(t) + hoursAndMinutes(t % 86400); }},
    {"DateUtil.getPeriodTimes5B", [](int64_t t) { return std::to_string(t / 60); }},
    {"DateUtilScript.getPeriodTimes5", &DateUtil::getPeriodTimes5All},
    {"DateUtil.getDayTimes",
     [](int t) -> std::optional<std::string> {
         if (t < 0 || t > 6) return {};
         return language(t ? 11053 + t : 14051);
     }},
    {"DateUtil.WeekArr", Told{[] {
         std::vector<std::string> all;
         for (int32_t day = 0; day < 7; ++day) all.push_back(DateUtil::weekDayName(day));
         return all;
     }}},
    {"DateUtil.LongOver", [](int64_t t) { return t > 365 * 86400; }},
    {"DateUtil.returnMillisecond", [](int64_t t, int64_t days) { return days * 86400 > t; }},
    {"DateUtil.dayMiao", Told{[] { return dayMiao; }}},
    {"DateUtil.getSecByTime",
     [](double seconds, double minutes, double hours, double days, double milliseconds) {
         return ((days * 24 + hours) * 60 + minutes) * 60000 + seconds * 1000 + milliseconds;
     }},
    {"DateUtil.getMiaoByTime", [](int64_t seconds, int64_t minutes, int64_t hours,
                                  int64_t days) { return ((days * 24 + hours) * 60 + minutes) * 60 + seconds; }},
    {"DateUtil.getMinutes", [](double milliseconds) { return std::ceil(milliseconds / 60000); }},
    {"DateUtil.getStrToTime",
     [](std::string text) {
         return toInt(toNumber(text.substr(0, text.find(':')))) * 3600 +
                toInt(toNumber(text.substr(text.find(':') + 1))) * 60;
     }},
};

const OfferAs moments[] = {
    {"DateUtil.getTimeFormat",
     [](int64_t time) {
         Calendar date(time);
         return formatted(date.month) + " - " + DateUtil::getTimeFormat3(time).substr(3);
     }},
    {"DateUtil.getTimeFormatTime",
     [](int64_t time) {
         Calendar date(time);
         return formatted(date.month) + language(100225) + formatted(date.day) + language(94024) +
                DateUtil::getTimeFormat3(time).substr(5);
     }},
    {"DateUtil.getTimeFormatyear",
     [](int year, int month, int day, int hours, int minute) {
         return formatted(year) + language(100224) + formatted(month) + language(100225) + formatted(day) +
                language(94024) + " " + formatted(hours) + ":" + formatted(minute);
     }},
    {"DateUtil.getnianyueri", [](int year, int month, int day) { return dateText(year, month, day); }},
    {"DateUtil.changeTimeDates", [](int64_t seconds) { return dateText(seconds * 1000); }},
};

// The day on which the server was opened or merged with others, and what scripts calculate from it.
int64_t startOf(int32_t date) { return date ? dayStart(date) : 0; }
int64_t getOpenRiqi() {
    const OpenData& dates = DateUtil::openData();
    return startOf(DateUtil::isHeOrOpen() ? dates.hedate : dates.opendate);
}
int64_t secondsSince(int64_t start) { return start ? GlobalConfig::serverSeconds() - start / 1000 : 0; }
int32_t dateOf(const Calendar& date) { return date.year * 10000 + date.month * 100 + date.day; }
// The number of days in a month.
int32_t getMouthday(int32_t month, int32_t year) {
    if (month == 2) return std::chrono::year(year).is_leap() ? 29 : 28;
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}
// The date so many days from today as a text. `month` is the current month.
std::string getCountMonth(int32_t month, int32_t days) {
    constexpr int32_t monthWord = 18016, dayWord = 18017;
    Calendar today = GlobalConfig::getDate();
    int32_t day = today.day + days, daysOfMonth = getMouthday(month, today.year);
    if (day > daysOfMonth) {
        day -= daysOfMonth;
        month = month % 12 + 1;
    }
    return std::to_string(month) + language(monthWord) + std::to_string(day) + language(dayWord);
}
// Whether the time `time`, as in 235959, of the day `index` days after `date` has passed.
bool getDate(int32_t date, int32_t index, int32_t time) {
    Calendar now = GlobalConfig::getDate();
    int64_t days = (dayStart(dateOf(now)) - dayStart(date)) / dayMiao;
    return days > index || (days == index && now.hours * 10000 + now.minutes * 100 + now.seconds >= time);
}

const OfferAs serverDays[] = {
    {"GlobalVar.OpenData", Told{&DateUtil::openData}},
    {"DateUtil.getSeverOpenTime", &DateUtil::getOpenD},
    {"DateUtil.dayNun", [] { return secondsSince(getOpenRiqi()); }},
    {"DateUtil.HeFuDayNum", [] { return secondsSince(startOf(DateUtil::openData().hedate)); }},
    {"DateUtil.MydayNum", [] { return secondsSince(startOf(DateUtil::openData().myday)); }},
    {"DateUtil.getOpenRiqi", getOpenRiqi},
    {"DateUtil.getHeFuRiqi", [] { return startOf(DateUtil::openData().hedate); }},
    {"DateUtil.getOpenKaifu",
     [](int64_t seconds) {
         int64_t opened = startOf(DateUtil::openData().opendate);
         return opened ? dateText(opened) + " -- " + dateText(opened + seconds * 1000) : "";
     }},
    {"DateUtil.isDaojishi",
     [](int64_t day, int64_t next) {
         int64_t first = getOpenRiqi();
         return first ? first / 1000 + (day + next) * 86400 - GlobalConfig::serverSeconds() : 0;
     }},
    {"DateUtil.isOverActivity",
     [](int64_t day) {
         int64_t first = getOpenRiqi();
         return first && GlobalConfig::serverTime() > first + day * dayMiao;
     }},
    {"DateUtil.getSevertTime", [] { return dateOf(GlobalConfig::getDate()); }},
    {"DateUtil.getMouthday", getMouthday},
    {"DateUtil.getCountMonth", getCountMonth},
    {"DateUtil.getDate", getDate, 235959},
    {"DateUtil.getKaiFuShengYuTimeByID", [] { return 0; }},
    {"DateUtil.mallLimitTime", [] { return true; }},
    // The first argument isn't used.
    {"DateUtil.getXiaofeiTimeByDay",
     [](double, int32_t last, bool isMerge) { return DateUtil::getXiaofeiTimeByDay(last, isMerge); }, 0, false},
};

// The activities of each day are rows of the table "activity", with their weekdays and opening hours.

// Whether today, or the day so many days later, is one of the weekdays in the list.
bool isOpenDayActivity(const Value& weekDays, int32_t dayOffset) {
    int32_t day = DateUtil::getwhatDay() + dayOffset;
    if (day > 6) day = 0;
    return any(weekDays.items(), [&](const Value& weekDay) { return weekDay.i() == day; });
}
DateUtil::Window stateOf(const Value& row) {
    return DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i());
}
const Value& daysOf(const Value& row) { return row[DateUtil::isHeOrOpen() ? "hefu_day" : "kaifu_day"]; }
int32_t dayNow() { return DateUtil::openday() + 1; }

// Today's activities that haven't begun yet, the next one first.
std::vector<Value> getNoOpenActivityArray() {
    std::vector<Value> coming;
    for (const Value::Field& row : table("activity").fields())
        if (stateOf(row.value) == DateUtil::Coming && DateUtil::isOnToday(row.value)) coming.push_back(row.value);
    std::ranges::stable_sort(coming, {},
                             [](const Value& row) { return std::pair(row["open_time"][0].i(), row.i("sort")); });
    return coming;
}
Value nextActivity() {
    auto coming = getNoOpenActivityArray();
    return coming.empty() ? Value() : coming[0];
}
// The activity that is open now. If there is none, the next one of today, which has the additional field `next`.
Value currentOrNextActivity() {
    Value row = DateUtil::getBeingOpenActivityData();
    if (!row.isNull()) return row;
    row = nextActivity();
    if (!row.isNull()) row.set("next", true);
    return row;
}

// Whether the activity has already been open on some day of the server.
bool openActitBoo(const Value& row) {
    int32_t first = daysOf(row)[0].i(), last = daysOf(row)[1].i();
    return (first <= dayNow() && dayNow() <= last) || dayNow() >= last;
}
// Whether today is one of the activity's days. An activity without days is open on all.
bool kaifuDayBoo(const Value& row) {
    const Value& days = daysOf(row);
    return !days.size() || (days.size() > 1 && days[0].i() <= dayNow() && dayNow() <= days[1].i());
}
bool jizhanboss(const Value& row) { return daysOf(row).size() && dayNow() <= daysOf(row)[1].i(); }

enum Activity { SiegeSort = 19, BattleSort = 26, NewArena, MergedArena = 29 };
int32_t arenaSort() { return DateUtil::isHeOrOpen() ? MergedArena : NewArena; }

// Whether the battle against the undead takes place today. On a merged server that is every day, on a new one the first
// time on a fixed day, and after that on the weekdays of the activity.
bool SangShiOpen() {
    const Value& battle = table("kf_battle")[Map_SangShi];
    if (battle.isNull()) return false;
    if (DateUtil::isHeOrOpen()) return true;
    int32_t firstDay = battle.i("kaifu");
    if (dayNow() <= firstDay) return dayNow() == firstDay;
    for (const Value::Field& row : table("activity").fields())
        if (row.value.i("sort") == BattleSort) return isOpenDayActivity(row.value["open_week"], 0);
    return false;
}
// The days until the next siege of the castle, which takes place on two weekdays.
int32_t getDayMiao() {
    const Value& weekDays = table("activity")[SiegeSort]["open_week"];
    int32_t first = weekDays[0].i(), second = weekDays[1].i(), today = DateUtil::getwhatDay();
    if (today <= first) return first - today;
    return today <= second ? second - today : 7 - today + first;
}
// Whether a siege takes place today. The first one has a fixed day of the server.
bool isDayGongChengOpen() {
    constexpr int32_t siegeMap = 42002;
    const Value& siege = table("league_battle")[siegeMap];
    if (siege.isNull()) return false;
    int64_t now = GlobalConfig::serverTime();
    int64_t firstDay = siege.i(DateUtil::isHeOrOpen() ? "hefusv_day" : "opensv_day");
    bool isFirstToCome = dayNow() <= firstDay;
    int64_t next = isFirstToCome ? getOpenRiqi() + (firstDay - 1) * dayMiao : now + getDayMiao() * dayMiao;
    return DateUtil::isOneDay(next, now);
}

const OfferAs schedule[] = {
    {"DateUtil.getNoOpenActivityArray", getNoOpenActivityArray},
    {"DateUtil.nextActivityOpenData", Told{nextActivity}},
    {"DateUtil.getBeingOpenActivityData", Told{currentOrNextActivity}},
    {"DateUtil.isOpenDayActivity", isOpenDayActivity, 0},
    {"DateUtil.isOpenActivity1",
     [](Value week, Value opens, Value closes) {  // an activity without opening hours isn't open
         bool isOpen = false;
         for (int i = 0; i < static_cast<int>(std::min(opens.size(), closes.size())); ++i)
             isOpen = isOpen || DateUtil::isOpenActivity(opens[i].i(), closes[i].i());
         return isOpen && isOpenDayActivity(week, 0);
     }},
    {"DateUtil.isOpenTime", [](int32_t open) { return DateUtil::activityIsEnd(open, 2400) == DateUtil::Running; }},
    {"DateUtil.isReach",
     [](int64_t now, int32_t hour, int32_t minute, int32_t keep) {
         Calendar date(now);
         int32_t since = (date.hours - hour) * 3600 + (date.minutes - minute) * 60;
         return since < 0 ? since : std::max(since - keep, 0);
     }},
    {"DateUtil.isCanOpenAct",
     [](Value row) { return isOpenDayActivity(row["open_week"], 0) && stateOf(row) == DateUtil::Coming; }},
    {"DateUtil.openActitBoo", openActitBoo},
    {"DateUtil.kaifuDayBoo", kaifuDayBoo},
    {"DateUtil.jizhanboss", jizhanboss},
    {"DateUtil.getKFORHFJIDOU", arenaSort},
    {"DateUtil.isGongChengOrJiDou",
     [](Value row) {
         if (row.i("sort") == SiegeSort) return DateUtil::gongchen(row);
         return row.i("sort") == arenaSort() && jizhanboss(row);
     }},
    {"DateUtil.SangShiOpen", SangShiOpen},
    {"DateUtil.isDayGongChengOpen", isDayGongChengOpen},
    {"DateUtil.getDayMiao", getDayMiao},
};

}  // namespace
