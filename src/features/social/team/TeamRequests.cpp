#include "features/social/team/TeamRequests.h"

#include "config/Setting.h"
#include "world/notices/events.h"

TeamRequests::TeamRequests(CheckBox& accept, CheckBox& ask, CheckBox& refuse) : boxes_{&refuse, &accept, &ask} {
    refuse.clickHandler(then([this] { choose(0); }));
    accept.clickHandler(then([this] { choose(1); }));
    ask.clickHandler(then([this] { choose(2); }));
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
    show();
}
