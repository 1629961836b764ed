#include "base/amf.h"
#include "base/clock.h"
#include "base/timers.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Mall.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Countdown.h"

#include <gtest/gtest.h>

namespace {

// A server that was opened on the first of March 2024, a Friday. Dates have the form 20240301, times of the day 2359.
struct Dates : testing::Test {
    Session session;

    Dates() {
        // The words for the units of time, for the parts of a date, and for two week days.
        const std::map<int, const char*> texts{{10013, "d"},  {10014, "h"},       {10015, "m"},
                                               {10016, "s"},  {180161, "年"},     {18016, "月"},
                                               {18017, "日"}, {180171, "Monday"}, {180177, "Sunday"}};
        for (auto [id, text] : texts) ErrorUtil::langs.set(std::to_string(id), text);
        DateUtil::openData() = {.opendate = 20240301, .myday = 20240310};
    }
    ~Dates() override {
        ErrorUtil::langs = {};
        GlobalConfig::restTime();
    }

    // Sets the server's clock, which shows the time of UTC+8.
    static void setClock(int32_t date, int32_t hhmm, int32_t seconds = 0) {
        GlobalConfig::serverTime(dayStart(date) + (DateUtil::getTimeMint(hhmm) * 60 + seconds) * 1000);
    }
};

// Each function writes a duration in seconds as text, in a form of its own.
TEST_F(Dates, DurationsAreWrittenInManyForms) {
    struct {
        std::string (*form)(int64_t);
        std::map<int64_t, std::string> texts;
    } forms[] = {
        {DateUtil::getPeriodTimes, {{3725, "1:02:05"}, {99999, "27:46:39"}, {0, "00:00:00"}, {-30, "00:00:00"}}},
        {DateUtil::getPeriodTimes2, {{100000, "1d3:46:40"}, {3725, "1:02:05"}, {86400, "1d00:00:00"}}},
        {DateUtil::getPeriodTimes3, {{100000, "1d"}, {3725, "1h"}, {125, "02m5s"}, {0, "00m0s"}}},
        {DateUtil::getPeriodTimes4, {{3725, "62:05"}, {65, "01:05"}, {6000, "100:00"}}},
        {DateUtil::getPeriodTimes5, {{100000, "1d3h"}, {86400, "1d"}, {3725, "1h2m"}, {120, "2m"}, {59, ""}}},
        {DateUtil::getPeriodTimes5All, {{100000, "1d3h46m"}, {3725, "1h2m"}}},
        {DateUtil::getPeriodTimes_b,
         {{100000, "1d3h"}, {90000, "1d1h"}, {86400, "24h00m"}, {3725, "1h02m"}, {125, "02m05s"}, {0, "00s"}}},
        {DateUtil::getShowTime, {{3725, "02:05"}, {7200, "00:00"}}},
        {DateUtil::getfenMiaoStr, {{3725, "62m5s"}, {65, "01m5s"}}},
    };
    for (const auto& [form, texts] : forms)
        for (const auto& [seconds, text] : texts) EXPECT_EQ(form(seconds), text) << seconds;

    int64_t evening = dayStart(20240305) + (20 * 60 + 30) * 60000;
    EXPECT_EQ(DateUtil::getTimeFormat2(evening), "2024-03-05 20:30:00");
    EXPECT_EQ(DateUtil::getTimeFormat2(evening, false), "2024-03-05 20:30");
    EXPECT_FALSE(DateUtil::isOneDay(dayStart(20240305), dayStart(20240305) - 1));
    EXPECT_EQ(DateUtil::getShijianTime(930), "9:30");
    EXPECT_EQ(DateUtil::getShijianTime(5), "0:05");
    EXPECT_EQ(DateUtil::weekDayName(0), "Sunday");
    EXPECT_EQ(DateUtil::weekDayName(1), "Monday");
}

// An offer of the mall runs from one month and day to another. The month must lie between the two months and the day
// between the two days, so an offer from 10 March to 20 May leaves out 5 April.
TEST_F(Dates, FestivalsCompareMonthsAndDaysByThemselves) {
    struct {
        std::vector<Value> period;  // first month and day, last month and day
        int32_t dateInside, dateOutside;
    } offers[] = {{{5, 1, 5, 31}, 20240531, 20240601}, {{3, 10, 5, 20}, 20240415, 20240405}};
    for (const auto& [period, dateInside, dateOutside] : offers) {
        EXPECT_TRUE(Mall::isOn(period, Calendar(dayStart(dateInside)))) << dateInside;
        EXPECT_FALSE(Mall::isOn(period, Calendar(dayStart(dateOutside)))) << dateOutside;
    }
}

// English names for functions whose own names are Chinese.
constexpr auto daysSinceOpening = &DateUtil::kfDayNum;        // 0 on the day of the opening
constexpr auto daysSinceMerge = &DateUtil::hfDayNum;          // 1 on the day of the merge with other servers
constexpr auto daysSinceMergeOrOpening = &DateUtil::openday;  // 0 on that day
constexpr auto dateAfterOpening = &DateUtil::hefuOpen;        // with `true` after the merge
constexpr auto secondsUntilEndOfDay = &DateUtil::shenyutimeNums;
constexpr auto dayOfActivity = &DateUtil::actDateNum;

TEST_F(Dates, DaysChangeAtTheServersMidnight) {
    setClock(20240301, 2359, 59);
    EXPECT_EQ(daysSinceOpening(), 0);
    setClock(20240302, 0);
    EXPECT_EQ(daysSinceOpening(), 1);
    EXPECT_EQ(daysSinceMergeOrOpening(), 1);
    EXPECT_EQ(daysSinceMerge(), 0) << "the server wasn't merged";
    EXPECT_EQ(DateUtil::Mydays(), 1) << "activities that begin on the tenth of March are on day 1 until then";

    DateUtil::openData().hedate = 20240302;  // merged today
    EXPECT_EQ(daysSinceMergeOrOpening(), 0);
    EXPECT_EQ(daysSinceMerge(), 1);
    EXPECT_EQ(dateAfterOpening(-5, false), "2024年3月1日") << "never before the opening";
    EXPECT_EQ(dateAfterOpening(6, true), "2024年3月8日");

    DateUtil::openData() = {};  // the server hasn't sent its dates yet
    EXPECT_EQ(daysSinceOpening(), 0);
    EXPECT_EQ(daysSinceMergeOrOpening(), 0);
    EXPECT_EQ(daysSinceMerge(), 0);
    EXPECT_EQ(dateAfterOpening(1, false), "");
}

TEST_F(Dates, TimeIsLeftUntilTheEndOfADayOrAWeek) {
    setClock(20240331, 2100);  // a Sunday, the last day of the week
    constexpr int32_t hour = 3600, day = 24 * hour;
    EXPECT_EQ(secondsUntilEndOfDay(3, 7), 4 * day + 3 * hour) << "today is day 3, and the end of day 7 is asked for";
    EXPECT_EQ(DateUtil::getDayLong(), 1) << "the days until the end of the week, with today";
    EXPECT_EQ(DateUtil::getTimeMofangStr(), 2058) << "a number that changes from day to day";

    int64_t now = GlobalConfig::serverTime() / 1000;
    EXPECT_EQ(dayOfActivity(now + 60, now + 90), 1) << "an activity that begins later today";
    EXPECT_EQ(dayOfActivity(now - 90, now - 1), -1) << "an activity that has ended";
}

// An activity takes place every day from one time to another.
TEST_F(Dates, DailyActivitiesBeginAndEnd) {
    struct {
        int32_t now, open, close;  // 1959 is 19:59
        int32_t state, secondsLeft;
    } cases[] = {{1959, 2000, 2030, DateUtil::Coming, 0},     {2000, 2000, 2030, DateUtil::Running, 1800},
                 {2010, 2000, 2030, DateUtil::Running, 1200}, {2030, 2000, 2030, DateUtil::Over, 0},
                 {2359, 1900, 2400, DateUtil::Running, 60},   {30, 2300, 100, DateUtil::Coming, 0}};
    for (const auto& c : cases) {
        setClock(20240302, c.now, 15);
        EXPECT_EQ(DateUtil::activityIsEnd(c.open, c.close), c.state) << c.now;
        EXPECT_EQ(DateUtil::activityTime(c.open, c.close), c.secondsLeft) << c.now;
    }
    setClock(20240302, 2010, 15);
    EXPECT_EQ(DateUtil::haveTimeNum(2000, 2030), 1185) << "seconds until its end";
    EXPECT_EQ(DateUtil::haveTimeNum(2011, 2030), 45) << "seconds until its beginning";
}

// An activity takes place on some days after the opening of the server, and later on some week days.
TEST_F(Dates, ActivitiesFollowTheirDaysAndWeekDays) {
    Value activity = *parseJson(R"({"kaifu_day": [3, 7], "open_week": [6], "open_time": [2000, 2100]})");
    // For each of the first ten days an x if the rule says that the activity takes place, or else a dot.
    auto daysByRule = [&](auto rule) {
        std::string days;
        for (int32_t day = 1; day <= 10; ++day) {
            setClock(20240300 + day, 1200);
            days += rule(activity) ? 'x' : '.';
        }
        return days;
    };
    EXPECT_EQ(daysByRule(DateUtil::isOpenFirst), "..x.....x.") << "the ninth day is a Saturday";
    EXPECT_EQ(daysByRule(DateUtil::gongchen), "..x.....x.");
    activity.erase("open_week");
    EXPECT_EQ(daysByRule(DateUtil::isOpenFirst), "..x.......") << "without week days an activity isn't repeated";
    EXPECT_EQ(daysByRule(DateUtil::gongchen), "..xxxxxxxx") << "without week days the siege takes place every day";
}

// daysUntil() returns how many days are left until the next of several week days. With 1 it leaves out today. The
// fourth of March 2024 is a Monday.
TEST_F(Dates, TheNextWeekDayIsFoundInAnyOrder) {
    struct {
        std::vector<Value> weekDays;  // 0 is Sunday
        int32_t today;
        int32_t daysUntilNext;  // 0 if that is today
        int32_t daysUntilNextAfterToday;
    } cases[] = {{{0, 2, 4}, 20240304, 1, 1}, {{0, 2, 4}, 20240307, 0, 3}, {{3}, 20240306, 0, 7}, {{}, 20240306, 0, 1}};
    for (const auto& c : cases) {
        setClock(c.today, 1200);
        EXPECT_EQ(daysUntil(c.weekDays, 0), c.daysUntilNext) << c.today;
        EXPECT_EQ(daysUntil(c.weekDays, 1), c.daysUntilNextAfterToday) << c.today;
    }
}

// The main screen shows one of the activities that are running now. "sort" is the number of an activity.
TEST_F(Dates, TheMainScreenShowsWhatHasBegunLast) {
    Value tables = *parseJson(R"({"activity": {
        "19": {"sort": 19, "level": 30, "kaifu_day": [1], "open_time": [2000, 2100]},
        "27": {"sort": 27, "kaifu_day": [1, 9], "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1900, 1930]},
        "29": {"sort": 29, "kaifu_day": [1, 9], "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1800, 1830]},
        "40": {"sort": 40, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1900, 2130]},
        "61": {"sort": 61, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [900, 2130]},
        "70": {"sort": 70, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [0, 2400]}}})");
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(tables)));
    auto shownAt = [](int32_t hhmm) {
        setClock(20240302, hhmm);
        return DateUtil::getBeingOpenActivityData().i("sort");
    };
    EXPECT_EQ(shownAt(800), 0) << "an activity that runs all day isn't shown";
    EXPECT_EQ(shownAt(1700), 61);
    EXPECT_EQ(shownAt(1915), 40) << "several are running, and this one has begun last";
    EXPECT_EQ(shownAt(2200), 0);

    // The siege of the castle is the activity 19.
    setClock(20240302, 2010);
    EXPECT_EQ(DateUtil::GongChengState(), DateUtil::Coming) << "the player needs level 30";
    myself().lvl = 30;
    EXPECT_EQ(DateUtil::GongChengState(), DateUtil::Running);
}

// Today<T> contains a value that counts for one day. It is reset six seconds after midnight, because the server needs
// some seconds to begin the new day.
TEST_F(Dates, WhatCountsForADayIsGoneOnTheNext) {
    Today<std::map<int, int>> digs;
    setClock(20240301, 2359);
    (*digs)[1] = 3;
    setClock(20240302, 0, 5);
    EXPECT_EQ(digs->size(), 1u);
    setClock(20240302, 0, 6);
    EXPECT_TRUE(digs->empty());
}

// While the game is in the background its timers stand still. A countdown still ends at the right time.
TEST_F(Dates, ACountdownKeepsItsEnd) {
    struct : Owner {
        int64_t secondsShown = -1;
        int endings = 0;
        Countdown countdown{then([this](int64_t seconds) { secondsShown = seconds; })};
    } label;
    label.countdown.overHandler(label.then([l = &label] { ++l->endings; }));
    // Lets the time pass second by second, and returns what the countdown shows then.
    auto shownAfter = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            CacheTimer::stamp(CacheTimer::time + 1000);
            TimerManager::pass();
        }
        return label.secondsShown;
    };
    setClock(20240301, 1200);
    shownAfter(0);
    label.countdown.start(58);
    EXPECT_EQ(label.secondsShown, 58);
    EXPECT_EQ(shownAfter(1), 57);

    // The game is in the background for thirty seconds.
    CacheTimer::stamp(CacheTimer::time + 30000);
    TimerManager::activate();
    EXPECT_EQ(shownAfter(1), 26);

    ServerConfig::serverErr = true;
    EXPECT_EQ(shownAfter(5), 26) << "it stands still while the connection is lost";
    ServerConfig::serverErr = false;
    EXPECT_EQ(shownAfter(1), 20);
    EXPECT_EQ(shownAfter(25), 0);
    EXPECT_EQ(label.endings, 1);
}

}  // namespace
