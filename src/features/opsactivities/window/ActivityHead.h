#pragma once
#include "features/opsactivities/window/messages.h"
#include "huodong_touUI.h"
#include "screens/widgets/Countdown.h"

// The upper part of the page of an activity: its begin and end, the time that is left, and its description.
class ActivityHead : public huodong_touUI {
public:
    void show(const ActivityVO& activity);
    void show(int32_t hid);  // an activity of the table "activity_info"

private:
    void showEndless();
    static std::string timeLeftText(int64_t seconds);

    Countdown timeLeft_{timeLeftLabel, timeLeftText};
};
