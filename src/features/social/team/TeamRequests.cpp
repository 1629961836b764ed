/*
 * Ties three check boxes to Setting::team: a click stores the box's index there, sends s_xitong if
 * that changed the value, and ticks the boxes anew.
 */
#include "features/social/team/TeamRequests.h"

#include "config/Setting.h"
#include "world/notices/events.h"

TeamRequests::TeamRequests(CheckBox& accept, CheckBox& ask, CheckBox& refuse) : boxes_{&refuse, &accept, &ask} {
    for (int64_t setting = 0; setting < 3; ++setting)
        boxes_[setting]->clickHandler(then([this, setting] { choose(static_cast<int32_t>(setting)); }));
    show();
}

void TeamRequests::show() {
    for (int i = 0; i < 3; ++i) boxes_[i]->selected(Setting::team == i);
}

void TeamRequests::choose(int32_t setting) {
    if (Setting::team != setting) {
        Setting::team = setting;
        SendEvent(Events::s_xitong);
    }
    // Runs even for an unchanged setting, so a click on the ticked box leaves it ticked.
    show();
}
