#pragma once
#include "renwuyindao_zdUI.h"

// The player's team at the left edge of the main screen, in the place of the tasks.
class MobileTaskViewZudui : public renwuyindao_zdUI {
public:
    MobileTaskViewZudui();
    void setData();
};
