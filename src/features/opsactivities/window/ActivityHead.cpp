#include "features/opsactivities/window/ActivityHead.h"

#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/Definitions.h"
#include "gamedata/timeLeft.h"
#include "screens/panels/ActivityTime.h"

void ActivityHead::show(const ActivityVO& activity) {
    time.text(ActivityUtil::period(activity, false));
    shuoming.text(activity.desc);
    activity.isEndless() ? goOn() : left_.start(GlobalConfig::daojishi(activity.overTime));
}

void ActivityHead::show(int32_t hid) {
    time.text(activityTime(hid, true));
    shuoming.text(table("activity_info")[hid].s("activity_desc"));
    int64_t left = activityLeft(hid);
    left ? left_.start(left) : goOn();
}

void ActivityHead::goOn() {
    constexpr int32_t always = 215391;
    left_.stop();
    shengyutime.text(language(always));
}

std::string ActivityHead::leftOf(int64_t seconds) { return seconds ? timeLeft(seconds) : "活动已结束"; }

static const Registered<ActivityHead> activityHead;
