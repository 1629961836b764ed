#include "screens/panels/ActivityTime.h"

#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "script/session.h"

std::string activityTime(int32_t hid, bool withClock) {
    enum Type { Always, SinceOpening, SinceMerge };
    const Value& row = table("activity_info")[hid];
    if (row.i("time_type") == Always) return language(215391);
    auto date = [&](const char* day) { return DateUtil::hefuOpen(row.i(day) - 1, row.i("time_type") == SinceMerge); };
    std::string begin = date("time_begin");
    if (!row.i("time_end")) return begin + "起";
    return withClock ? begin + " 00:00:00--" + date("time_end") + " 23:59:59" : begin + "--" + date("time_end");
}

int64_t activityLeft(int32_t hid) {
    const Value& row = table("activity_info")[hid];
    if (int32_t lasts = row.i("duration_elapse"))
        return std::max(0, GlobalConfig::daojishi(
                               int64_t{session<XinHuoDongGanS>().special(XinHuoDongGanS::TrainingStart)} + lasts));
    int32_t last = row.i("time_end");
    return last ? std::max<int64_t>(0, DateUtil::getXiaofeiTimeByDay(last, XinHuoDongGanS::isOpenOrHefu(hid))) : 0;
}
