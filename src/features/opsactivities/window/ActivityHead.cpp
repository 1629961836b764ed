#include "features/opsactivities/window/ActivityHead.h"

#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/panels/ActivityTime.h"

ActivityHead::ActivityHead() { doLoop(1000, &ActivityHead::tick); }

void ActivityHead::show(const ActivityVO& activity) {
    time.text(ActivityUtil::period(activity, false));
    shuoming.text(activity.desc);
    over_ = activity.isEndless() ? 0 : activity.overTime;
    tick();
}

void ActivityHead::show(int32_t hid) {
    time.text(activityTime(hid));
    shuoming.text(table("activity_info")[hid].s("activity_desc"));
    int64_t left = activityLeft(hid);
    over_ = left ? static_cast<int32_t>(GlobalConfig::serverSeconds() + left) : 0;
    tick();
}

void ActivityHead::tick() {
    constexpr int32_t always = 215391;
    if (!over_) return shengyutime.text(language(always));
    int32_t left = GlobalConfig::daojishi(over_);
    shengyutime.text(left > 0 ? DateUtil::getPeriodTimes5All(left) : "活动已结束");
}

static const Registered<ActivityHead> activityHead;
