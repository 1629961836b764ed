#pragma once
#include "huodongjuanzhou_diUI.h"
#include "screens/panels/ActivityMenu.h"

// A window for one group of activities. On the left are their names, and beside them the page of the selected one.
class ActivityWindow : public huodongjuanzhou_diUI {
public:
    // Selects the activity for which the window was opened: the `hid` of an ActivityTag, or else the `index`.
    void opened() override;
    void close(const std::string& type = {}) override;

protected:
    // `claimed` is the event after which the server has answered a claim in this window.
    ActivityWindow(std::string_view title, int32_t panelType, ClaimEvent claimed);

    ActivityMenu menu_;

private:
    const int32_t panelType_;
};
