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

struct Dates : testing::Test {
    Session session;

    Dates() {
        for (auto [id, text] : std::map<int, const char*>{{10013, "d"}, {10014, "h"}, {10015, "m"}, {10016, "s"}})
            ErrorUtil::langs.set(std::to_string(id), text);
        DateUtil::openData() = {.opendate = 20240301, .myday = 20240310};
    }
    ~Dates() override {
        ErrorUtil::langs = {};
        GlobalConfig::restTime();
    }

    // Seconds since midnight, in UTC+8.
    static void clock(int32_t date, int32_t hhmm, int32_t seconds = 0) {
        GlobalConfig::serverTime(dayStart(date) + (DateUtil::getTimeMint(hhmm) * 60 + seconds) * 1000);
    }
};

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
    EXPECT_EQ(DateUtil::getShijianTime(930) + DateUtil::getShijianTime(5), "9:300:05");
    EXPECT_EQ(DateUtil::weekDayName(0) + DateUtil::weekDayName(1), "180177180171");
}

TEST_F(Dates, FestivalsCompareMonthsAndDaysByThemselves) {
    struct {
        std::vector<Value> dates;
        int32_t inside, outside;
    } festivals[] = {{{5, 1, 5, 31}, 20240531, 20240601}, {{3, 10, 5, 20}, 20240415, 20240405}};
    for (const auto& [dates, inside, outside] : festivals) {
        EXPECT_TRUE(Mall::isOn(dates, Calendar(dayStart(inside)))) << inside;
        EXPECT_FALSE(Mall::isOn(dates, Calendar(dayStart(outside)))) << outside;
    }
}

TEST_F(Dates, DaysChangeAtTheServersMidnight) {
    clock(20240301, 2359, 59);
    EXPECT_EQ(DateUtil::kfDayNum(), 0);
    clock(20240302, 0);
    EXPECT_EQ(DateUtil::kfDayNum() + DateUtil::openday(), 2);
    EXPECT_EQ(DateUtil::hfDayNum(), 0);
    EXPECT_EQ(DateUtil::Mydays(), 1) << "it hasn't begun";
    DateUtil::openData().hedate = 20240302;
    EXPECT_EQ(DateUtil::openday() * 10 + DateUtil::hfDayNum(), 1) << "one counts from 0, the other from 1";
    EXPECT_EQ(DateUtil::hefuOpen(-5), "2024180161318016118017");
    EXPECT_EQ(DateUtil::hefuOpen(6, true), "2024180161318016818017");
    clock(20240331, 2100);
    EXPECT_EQ(DateUtil::shenyutimeNums(3, 7), 4 * 86400 + 10800);
    EXPECT_EQ(DateUtil::getTimeMofangStr() * 10 + DateUtil::getDayLong(), 20581) << "a Sunday";
    int64_t now = GlobalConfig::serverTime() / 1000;
    EXPECT_EQ(DateUtil::actDateNum(now + 60, now + 90), 1) << "on its first day, before it begins";
    EXPECT_EQ(DateUtil::actDateNum(now - 90, now - 1), -1);
    DateUtil::openData() = {};
    EXPECT_EQ(DateUtil::kfDayNum() + DateUtil::openday() + DateUtil::hfDayNum(), 0);
    EXPECT_EQ(DateUtil::hefuOpen(1), "");
}

TEST_F(Dates, WindowsOfTheDayOpenAndClose) {
    struct {
        int32_t now, open, close, state, left;
    } cases[] = {{1959, 2000, 2030, DateUtil::Coming, 0},     {2000, 2000, 2030, DateUtil::Running, 1800},
                 {2010, 2000, 2030, DateUtil::Running, 1200}, {2030, 2000, 2030, DateUtil::Over, 0},
                 {2359, 1900, 2400, DateUtil::Running, 60},   {30, 2300, 100, DateUtil::Coming, 0}};
    for (const auto& c : cases) {
        clock(20240302, c.now, 15);
        EXPECT_EQ(DateUtil::activityIsEnd(c.open, c.close), c.state) << c.now;
        EXPECT_EQ(DateUtil::activityTime(c.open, c.close), c.left) << c.now;
    }
    clock(20240302, 2010, 15);
    EXPECT_EQ(DateUtil::haveTimeNum(2000, 2030), 1185);
    EXPECT_EQ(DateUtil::haveTimeNum(2011, 2030), 45);
}

TEST_F(Dates, EventsFollowTheirDaysAndWeekDays) {
    Value row = *parseJson(R"({"kaifu_day": [3, 7], "open_week": [6], "open_time": [2000, 2100]})");
    auto opens = [&](auto rule) {
        std::string days;
        for (int32_t day = 1; day <= 10; ++day) {
            clock(20240300 + day, 1200);
            days += rule(row) ? 'x' : '.';
        }
        return days;
    };
    EXPECT_EQ(opens(DateUtil::isOpenFirst), "..x.....x.") << "the third is a Sunday, the ninth a Saturday";
    EXPECT_EQ(opens(DateUtil::gongchen), "..x.....x.");
    row.erase("open_week");
    EXPECT_EQ(opens(DateUtil::isOpenFirst), "..x.......") << "no week days are none for events";
    EXPECT_EQ(opens(DateUtil::gongchen), "..xxxxxxxx") << "and all for the siege";
}

TEST_F(Dates, TheNextWeekDayIsFoundInAnyOrder) {
    struct {
        std::vector<Value> week;
        int32_t now, fromToday, fromTomorrow;
    } cases[] = {{{0, 2, 4}, 20240304, 1, 1}, {{0, 2, 4}, 20240307, 0, 3}, {{3}, 20240306, 0, 7}, {{}, 20240306, 0, 1}};
    for (const auto& c : cases) {
        clock(c.now, 1200);
        EXPECT_EQ(daysUntil(c.week, 0), c.fromToday) << c.now;
        EXPECT_EQ(daysUntil(c.week, 1), c.fromTomorrow) << c.now;
    }
}

TEST_F(Dates, TheMainScreenShowsWhatHasBegunLast) {
    Value all = *parseJson(R"({"activity": {
        "19": {"sort": 19, "level": 30, "kaifu_day": [1], "open_time": [2000, 2100]},
        "27": {"sort": 27, "kaifu_day": [1, 9], "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1900, 1930]},
        "29": {"sort": 29, "kaifu_day": [1, 9], "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1800, 1830]},
        "40": {"sort": 40, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [1900, 2130]},
        "61": {"sort": 61, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [900, 2130]},
        "70": {"sort": 70, "open_week": [0, 1, 2, 3, 4, 5, 6], "open_time": [0, 2400]}}})");
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(all)));
    auto shown = [](int32_t hhmm) {
        clock(20240302, hhmm);
        return DateUtil::getBeingOpenActivityData().i("sort");
    };
    EXPECT_EQ(shown(800), 0) << "what runs all day is no news";
    EXPECT_EQ(shown(1700), 61);
    EXPECT_EQ(shown(1915), 40) << "the last one of them";
    EXPECT_EQ(shown(2200), 0);
    clock(20240302, 2010);
    EXPECT_EQ(DateUtil::GongChengState(), DateUtil::Coming) << "not for his level";
    myself().lvl = 30;
    EXPECT_EQ(DateUtil::GongChengState(), DateUtil::Running);
}

TEST_F(Dates, WhatCountsForADayIsGoneOnTheNext) {
    Today<std::map<int, int>> digs;
    clock(20240301, 2359);
    (*digs)[1] = 3;
    clock(20240302, 0, 5);
    EXPECT_EQ(digs->size(), 1u) << "the server isn't done with the day";
    clock(20240302, 0, 6);
    EXPECT_TRUE(digs->empty());
}

// The game is suspended in the background, and timers don't make up what they have missed.
TEST_F(Dates, ACountdownKeepsItsEnd) {
    struct : Owner {
        int64_t shown = -1;
        int times = 0;
        Countdown left{then([this](int64_t seconds) { shown = seconds; })};
    } label;
    label.left.overHandler(label.then([l = &label] { ++l->times; }));
    auto pass = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            CacheTimer::stamp(CacheTimer::time + 1000);
            TimerManager::pass();
        }
        return label.shown;
    };
    clock(20240301, 1200);
    pass(0);
    label.left.start(58);
    EXPECT_EQ(label.shown, 58);
    EXPECT_EQ(pass(1), 57);
    CacheTimer::stamp(CacheTimer::time + 30000);
    TimerManager::activate();
    EXPECT_EQ(pass(1), 26);
    ServerConfig::serverErr = true;
    EXPECT_EQ(pass(5), 26) << "nobody knows what time it is";
    ServerConfig::serverErr = false;
    EXPECT_EQ(pass(1), 20);
    EXPECT_EQ(pass(25), 0);
    EXPECT_EQ(label.times, 1);
}

}  // namespace
