#pragma once
#include "nvshencifu_diUI.h"
#include "screens/panels/ActivityMenu.h"

// All activities of a group that run, as a page of a window.
class ActivityGroupPage : public nvshencifu_diUI {
public:
    // `claimed` tells windows of this group that a claim was answered.
    ActivityGroupPage(int32_t panelType, ClaimEvent claimed);

    // Chooses this activity, or the first one. Those of which nothing is left may stay.
    void showGroup(int32_t hid = 0, bool keepsOver = false);

protected:
    ActivityMenu menu_;

private:
    const int32_t panelType_;
};
