#pragma once
#include "features/opsactivities/window/messages.h"
#include "huodong_touUI.h"
#include "screens/widgets/Countdown.h"

// What stands above each page: from when to when, how long it still lasts, and what it is about.
class ActivityHead : public huodong_touUI {
public:
    void show(const ActivityVO& activity);
    void show(int32_t hid);  // of the table "activity_info"

private:
    void goOn();  // without end
    static std::string leftOf(int64_t seconds);

    Countdown left_{shengyutime, leftOf};
};
