#pragma once
#include "nvshencifu_diUI.h"
#include "screens/panels/ActivityMenu.h"

// A page of a window that shows all running activities of one group.
class ActivityGroupPage : public nvshencifu_diUI {
public:
    // `claimed` is the event after which the server has answered a claim in this group.
    ActivityGroupPage(int32_t panelType, ClaimEvent claimed);

    // Selects this activity, or the first one if it isn't running. With `keepsOver` the list also has activities in
    // which the player has taken everything.
    void showGroup(int32_t hid = 0, bool keepsOver = false);

protected:
    ActivityMenu menu_;

private:
    const int32_t panelType_;
};
