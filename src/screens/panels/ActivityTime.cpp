#include "screens/panels/ActivityTime.h"

#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "script/session.h"

// Writes the dates between which the activity runs.
std::string activityTime(int32_t hid, bool withClock) {
    enum Type { Always, SinceOpening, SinceMerge };  // how the table counts the days of the activity
    constexpr int32_t alwaysRuns = 215391;
    const Value& row = table("activity_info")[hid];
    int32_t type = row.i("time_type");
    if (type == Always) return language(alwaysRuns);
    // The table has the number of a day. Day 1 is the one on which the server was opened, or merged with others.
    auto dateOf = [&](const char* column) { return DateUtil::hefuOpen(row.i(column) - 1, type == SinceMerge); };
    std::string begin = dateOf("time_begin");
    bool hasEnd = row.i("time_end");
    if (!hasEnd) return begin + "起";
    std::string end = dateOf("time_end");
    return withClock ? begin + " 00:00:00--" + end + " 23:59:59" : begin + "--" + end;
}

int64_t activityLeft(int32_t hid) {
    const Value& row = table("activity_info")[hid];
    // The training has a duration instead of dates. The server tells when it has started.
    if (int32_t duration = row.i("duration_elapse")) {
        int64_t start = session<XinHuoDongGanS>().special(XinHuoDongGanS::TrainingStart);
        return std::max(0, GlobalConfig::daojishi(start + duration));
    }
    int32_t lastDay = row.i("time_end");
    if (!lastDay) return 0;
    return std::max<int64_t>(0, DateUtil::getXiaofeiTimeByDay(lastDay, XinHuoDongGanS::isOpenOrHefu(hid)));
}
