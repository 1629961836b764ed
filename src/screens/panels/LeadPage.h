#pragma once
#include "kaifu_tolchenUI.h"
#include "screens/panels/ActivityRowsPanel.h"

class BaseBoxpanel;

// Tells of something that goes on elsewhere, and leads there.
class LeadPage : public kaifu_tolchenUI, public ActivityRowsPanel {
public:
    // A moving picture by its category and name.
    LeadPage(const std::string& category, const std::string& name);

protected:
    virtual void go() = 0;
    void redraw() override;

private:
    BaseBoxpanel& awards_;
};
