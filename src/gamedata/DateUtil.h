#pragma once
#include "base/value.h"

// The dates of the server, each as one number such as 20240315. 0 for what hasn't happened.
struct OpenData {
    int32_t opendate = 0, opentime = 0;
    int32_t hedate = 0, hetime = 0;  // when it was merged with others
    int32_t zoneOffset = 0;
    int32_t myday = 0;  // from which some events count
};

// Times as texts, and what the server's calendar says: which day it is since the server opened, and which events run.
// Times are in seconds unless a name says otherwise.
struct DateUtil {
    static OpenData& openData();

    // How long something lasts. The comments show 100000 and 3725 seconds.
    static std::string getPeriodTimes(int64_t seconds);      // 27:46:40      1:02:05
    static std::string getPeriodTimes2(int64_t seconds);     // 1天3:46:40     1:02:05
    static std::string getPeriodTimes3(int64_t seconds);     // 1天            1小时
    static std::string getPeriodTimes4(int64_t seconds);     // 1666:40       62:05
    static std::string getPeriodTimes5(int64_t seconds);     // 1天3小时       1小时2分
    static std::string getPeriodTimes5All(int64_t seconds);  // 1天3小时46分   1小时2分
    static std::string getPeriodTimes_b(int64_t seconds);    // 1天3小时       1小时02分
    static std::string getShowTime(int64_t seconds);         // 46:40         02:05
    static std::string getfenMiaoStr(int64_t seconds);       // 1666分40秒     62分5秒

    // Moments, in milliseconds since 1970.
    static std::string getTimeFormat1(int64_t milliseconds);                           // 2024-03-05
    static std::string getTimeFormat2(int64_t milliseconds, bool showSeconds = true);  // 2024-03-05 20:30:00
    static std::string getTimeFormat3(int64_t milliseconds);                           // 03-05 20:30
    static bool isOneDay(int64_t milliseconds, int64_t others);
    // Times of day come as hours * 100 + minutes: 930 is 9:30.
    static std::string getShijianTime(int32_t hhmm);
    static std::string formatShow(int64_t number);  // 07
    static std::string weekDayName(int32_t day);    // 0 is Sunday

    // Days since the server opened and since it was merged. Those of the merge count from 1, and are 0 without one.
    static bool isHeOrOpen() { return openData().hedate > 0; }
    static int32_t kfDayNum();
    static int32_t hfDayNum();
    static int32_t openday();     // since the merge, or since the opening without one; from 0
    static int64_t opedDayNum();  // seconds since the opening
    static int64_t getOpenD();    // when that was
    // The day of something that began on a date, from 1.
    static int32_t MbKfday(int32_t date);
    static int32_t Mydays() { return MbKfday(openData().myday); }
    // The day of something that lasts from a moment to another, from 1; -1 before its first day and when it is over.
    static int32_t actDateNum(int64_t start, int64_t end);
    // The date of a day since the opening, from 0; since the merge when it `isMerge` and there was one.
    static std::string hefuOpen(int32_t day, bool isMerge = false);
    // Until the end of day `last`, when this is day `today`.
    static int64_t shenyutimeNums(int32_t today, int32_t last);
    static int64_t getXiaofeiTimeByDay(int32_t last, bool isMerge = false);

    static int32_t getwhatDay();        // 0 is Sunday
    static int32_t getDayLong();        // days that are left in the week, with today
    static int32_t getTimeMofangStr();  // another number each day

    // Windows of the day, from `open` to before `close`, both as 930.
    static int32_t getTimeMint(int32_t hhmm) { return hhmm / 100 * 60 + hhmm % 100; }
    static int32_t getfenZhong();  // minutes since midnight
    static int32_t getMiaoNum();   // seconds since midnight
    enum Window { Running, Coming, Over };
    static Window activityIsEnd(int32_t open, int32_t close);
    static bool isOpenActivity(int32_t open, int32_t close) { return activityIsEnd(open, close) == Running; }
    // Seconds that are left while it runs, in whole minutes: for scripts. See haveTimeNum, and `activityTime` of pages.
    static int32_t activityTime(int32_t open, int32_t close);
    static int32_t haveTimeNum(int32_t open, int32_t close);  // until it begins, and then until it ends
    static int32_t activityAllTime(int32_t open, int32_t close) {
        return (getTimeMint(close) - getTimeMint(open)) * 60;
    }

    // Rows of the table "activity".
    static bool isToDayOpen(const Value& week);   // a list of week days; an empty one has all
    static bool OpenTimeStart(const Value& row);  // runs now by its week days
    static bool isOpenFirst(const Value& row);    // is on today, by its days and week days
    static bool isOnToday(const Value& row);      // for this server and this player
    static bool gongchen(const Value& row);       // is a siege that runs today or comes
    static Window GongChengState();               // of the siege, for this player
    static bool SangSiOpen();                     // tonight is the first battle of several servers
    static Value getBeingOpenActivityData();      // what has begun last and still runs, if not all day
};
