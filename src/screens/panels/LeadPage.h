#pragma once
#include "kaifu_tolchenUI.h"
#include "screens/panels/ActivityRowsPanel.h"

class BaseBoxpanel;

// The page of an activity that takes place elsewhere. It describes the activity, and has a button that leads there.
class LeadPage : public kaifu_tolchenUI, public ActivityRowsPanel {
public:
    // `category` and `name` are those of the animation on the page.
    LeadPage(const std::string& category, const std::string& name);

protected:
    virtual void go() = 0;  // a tap on the button
    void redraw() override;

private:
    BaseBoxpanel& awards_;
};
