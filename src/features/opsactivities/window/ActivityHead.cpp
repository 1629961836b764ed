/*
 * Fills the head of an activity's page either from an activity of the operator or from a row of
 * "activity_info". Both ways end in a running countdown or, for an endless activity, in a fixed
 * text.
 */
#include "features/opsactivities/window/ActivityHead.h"

#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/Definitions.h"
#include "gamedata/timeLeft.h"
#include "screens/panels/ActivityTime.h"

void ActivityHead::show(const ActivityVO& activity) {
    periodLabel.text(ActivityUtil::period(activity, false));
    descriptionLabel.text(activity.desc);
    if (activity.isEndless()) showEndless();
    else timeLeft_.start(GlobalConfig::daojishi(activity.overTime));
}

void ActivityHead::show(int32_t hid) {
    periodLabel.text(activityTime(hid, true));
    descriptionLabel.text(table("activity_info")[hid].s("activity_desc"));
    int64_t secondsLeft = activityLeft(hid);  // 0 for an activity that never ends
    if (secondsLeft) timeLeft_.start(secondsLeft);
    else showEndless();
}

void ActivityHead::showEndless() {
    constexpr int32_t endlessText = 215391;
    // A countdown still running from the activity shown before would overwrite the fixed text.
    timeLeft_.stop();
    timeLeftLabel.text(language(endlessText));
}

// Turns the countdown's seconds into the label's text, with a text of its own for 0.
std::string ActivityHead::timeLeftText(int64_t seconds) { return seconds ? timeLeft(seconds) : "活动已结束"; }

static const Registered<ActivityHead> activityHead;
