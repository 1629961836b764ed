/*
 * Turns opening hours and times of day from tables into remaining seconds, with DateUtil reading
 * the clock numbers.
 */
#include "gamedata/SceneHours.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"

int32_t openLeft(int32_t scene, int32_t now) {
    int32_t usualLength = table("activity_swy")[scene].i("time");  // for entries without an end
    for (const Value& hours : table("scene")[scene]["open_time"].items()) {
        int32_t from = DateUtil::getTimeMint(hours.i("start")) * 60;
        int32_t to = hours["end"].isNull() ? from + usualLength : DateUtil::getTimeMint(hours.i("end")) * 60;
        // The end is exclusive, so the result is at least 1 while open.
        if (now >= from && now < to) return to - now;
    }
    return 0;
}

int32_t openLeft(const Value& hours) {
    int32_t open = hours[0].i(), close = hours[1].i();
    return DateUtil::isOpenActivity(open, close) ? DateUtil::haveTimeNum(open, close) : 0;
}

int32_t secondsToNext(const Value& times) {
    constexpr int32_t minutesPerDay = 24 * 60;
    // Tomorrow's first time is the fallback, so times[0] must be the earliest. For [930, 1930] at
    // 20:00 it stays 570 + 1440 = 2010 minutes, which leaves 48600 seconds.
    int32_t next = DateUtil::getTimeMint(times[0].i()) + minutesPerDay;
    for (const Value& time : times.items()) {
        int32_t minute = DateUtil::getTimeMint(time.i());
        // A time within the present minute counts as over, which keeps the result above 0.
        bool isStillToday = minute > DateUtil::getfenZhong();
        if (isStillToday) next = std::min(next, minute);
    }
    return next * 60 - DateUtil::getMiaoNum();
}
