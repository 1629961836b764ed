#pragma once
#include "base/value.h"

// The dates of the server. Each is one number such as 20240315, or 0 if it hasn't come yet.
struct OpenData {
    int32_t opendate = 0, opentime = 0;  // when the server was opened for players
    int32_t hedate = 0, hetime = 0;      // when the server was merged with others
    int32_t zoneOffset = 0;
    int32_t myday = 0;  // the date from which some activities count their days
};

// Formats times, counts the days since the server was opened, and tells which activities run now. All times are in
// seconds unless the parameter's name says otherwise.
struct DateUtil {
    static OpenData& openData();

    // A duration as text. The comments show the results for 100000 and for 3725 seconds.
    static std::string getPeriodTimes(int64_t seconds);      // 27:46:40      1:02:05
    static std::string getPeriodTimes2(int64_t seconds);     // 1天3:46:40     1:02:05
    static std::string getPeriodTimes3(int64_t seconds);     // 1天            1小时
    static std::string getPeriodTimes4(int64_t seconds);     // 1666:40       62:05
    static std::string getPeriodTimes5(int64_t seconds);     // 1天3小时       1小时2分
    static std::string getPeriodTimes5All(int64_t seconds);  // 1天3小时46分   1小时2分
    static std::string getPeriodTimes_b(int64_t seconds);    // 1天3小时       1小时02分
    static std::string getShowTime(int64_t seconds);         // 46:40         02:05
    static std::string getfenMiaoStr(int64_t seconds);       // 1666分40秒     62分5秒

    // A date and time as text.
    static std::string getTimeFormat1(int64_t milliseconds);                           // 2024-03-05
    static std::string getTimeFormat2(int64_t milliseconds, bool showSeconds = true);  // 2024-03-05 20:30:00
    static std::string getTimeFormat3(int64_t milliseconds);                           // 03-05 20:30
    // Whether two moments are on the same day.
    static bool isOneDay(int64_t milliseconds, int64_t others);
    // A time of day, given as hours * 100 + minutes: 930 gives "9:30".
    static std::string getShijianTime(int32_t hhmm);
    static std::string formatShow(int64_t number);  // with at least two digits: "07"
    static std::string weekDayName(int32_t day);    // 0 is Sunday

    // Whether the server was merged with others.
    static bool isHeOrOpen() { return openData().hedate > 0; }
    // The days since the server was opened. The first day is 0.
    static int32_t kfDayNum();
    // The days since the server was merged. The first day is 1, and a server that wasn't merged has 0.
    static int32_t hfDayNum();
    // The days since the merge, or since the opening if there was no merge. The first day is 0.
    static int32_t openday();
    static int64_t opedDayNum();  // the seconds since the opening
    static int64_t getOpenD();    // the time of the opening
    // Returns on which day something is that began on this date. On the date itself the result is 1, on the next day 2.
    static int32_t MbKfday(int32_t date);
    static int32_t Mydays() { return MbKfday(openData().myday); }
    // Returns on which day something is that lasts from the time `start` to the time `end`. On its first day the result
    // is 1. Before and after this period it is -1.
    static int32_t actDateNum(int64_t start, int64_t end);
    // Returns the date that is `day` days after the opening of the server, as text. With `isMerge` the days are counted
    // from the merge, if there was one.
    static std::string hefuOpen(int32_t day, bool isMerge = false);
    // Returns how many seconds are left until the end of the day with the number `last`, if today has the number
    // `today`.
    static int64_t shenyutimeNums(int32_t today, int32_t last);
    // Returns how many seconds are left until the end of a day of the server. `last` is its number, where the day of
    // the opening is 1. With `isMerge` the day of the merge is 1.
    static int64_t getXiaofeiTimeByDay(int32_t last, bool isMerge = false);

    static int32_t getwhatDay();        // 0 is Sunday
    static int32_t getDayLong();        // the days until the end of the week, including today
    static int32_t getTimeMofangStr();  // a number that is different on consecutive days

    // For activities that take place each day from the time `open` until before the time `close`. Both are numbers such
    // as 930 for 9:30.
    static int32_t getTimeMint(int32_t hhmm) { return hhmm / 100 * 60 + hhmm % 100; }  // in minutes since midnight
    static int32_t getfenZhong();                                                      // minutes since midnight
    static int32_t getMiaoNum();                                                       // seconds since midnight
    enum Window { Running, Coming, Over };
    static Window activityIsEnd(int32_t open, int32_t close);
    static bool isOpenActivity(int32_t open, int32_t close) { return activityIsEnd(open, close) == Running; }
    // The time until a running activity ends, rounded up to minutes; 0 if it isn't running. For scripts.
    static int32_t activityTime(int32_t open, int32_t close);
    // Returns the seconds until a daily activity begins, or until it ends if it is running. 0 when it is over for
    // today.
    static int32_t haveTimeNum(int32_t open, int32_t close);
    // Returns how many seconds a daily activity lasts.
    static int32_t activityAllTime(int32_t open, int32_t close) {
        return (getTimeMint(close) - getTimeMint(open)) * 60;
    }

    // Whether today is one of the week days in the list. An empty list contains all days.
    static bool isToDayOpen(const Value& week);
    // Whether and when an activity takes place. `row` is its row in the table "activity".
    static bool OpenTimeStart(const Value& row);  // it takes place today by its week days, and is running now
    static bool isOpenFirst(const Value& row);    // it takes place today, by the server's days and the week days
    static bool isOnToday(const Value& row);      // the same, also considering the player's level and merged servers
    static bool gongchen(const Value& row);       // it is the siege, and today's siege isn't over yet
    // Whether today's siege of the castle is coming, running or over. While it is running the result is still Coming
    // for a player who can't take part, because his level is too low, for example.
    static Window GongChengState();
    // Whether the zombies' siege, the first battle in which players of several servers meet, takes place later today.
    static bool SangSiOpen();
    // Returns the row of the activity that is running now. If there are several, it is the one that has begun last.
    // Activities that last all day are skipped. Null if there is none.
    static Value getBeingOpenActivityData();
};
