#pragma once
#include "huodongjuanzhou_diUI.h"
#include "screens/panels/ActivityMenu.h"

// A window for one group of activities: on the left their names, and beside them the page of one.
class ActivityWindow : public huodongjuanzhou_diUI {
public:
    // One asks for an activity by the tag, or by its id as the index.
    void opened() override;
    void close(const std::string& type = {}) override;

protected:
    // `claimed` tells this window that a claim was answered.
    ActivityWindow(std::string_view title, int32_t panelType, ClaimEvent claimed);

    ActivityMenu menu_;

private:
    const int32_t panelType_;
};
