#include "gamedata/SceneHours.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"

// Where hours have no end, all of them last equally long.
int32_t openLeft(int32_t scene, int32_t now) {
    int32_t usual = table("activity_swy")[scene].i("time");
    for (const Value& hours : table("scene")[scene]["open_time"].items()) {
        int32_t from = DateUtil::getTimeMint(hours.i("start")) * 60;
        int32_t to = hours["end"].isNull() ? from + usual : DateUtil::getTimeMint(hours.i("end")) * 60;
        if (now >= from && now < to) return to - now;
    }
    return 0;
}

int32_t openLeft(const Value& hours) {
    int32_t open = hours[0].i(), close = hours[1].i();
    return DateUtil::isOpenActivity(open, close) ? DateUtil::haveTimeNum(open, close) : 0;
}
