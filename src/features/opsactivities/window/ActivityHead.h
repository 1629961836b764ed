#pragma once
#include "features/opsactivities/window/messages.h"
#include "huodong_touUI.h"

// What stands above each page: from when to when, how long it still lasts, and what it is about.
class ActivityHead : public huodong_touUI {
public:
    ActivityHead();
    void show(const ActivityVO& activity);
    void show(int32_t hid);  // of the table "activity_info"

private:
    void tick();

    int32_t over_ = 0;  // 0: never
};
