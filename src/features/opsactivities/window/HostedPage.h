#pragma once
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/ActivityTime.h"

// Sends an event for a page that can be shown in several windows, and then the same event under a second name. Scripts
// of packages listen to the second name: "2" is added for an activity of the table "activity_info", and "2_hefu" for
// one that merged servers have. `activities` are the ids under which the page's activity can run there.
template <class... T> void tellHosts(EventOf<T...> event, std::initializer_list<int32_t> activities, T... values) {
    SendEvent(event, values...);
    for (int32_t hid : activities) {
        if (!session<XinHuoDongGanS>().ActivityHave(hid)) continue;
        std::string name(event.name);
        name += XinHuoDongGanS::isOpenOrHefu(hid) ? "2_hefu" : "2";
        return SendEvent(EventOf<T...>{{name}}, values...);
    }
}

// A page for an activity that either the operator runs or the table "activity_info" has, so that two windows show it.
// Its layout has a `periodLabel` for the activity's begin and end, and a `descriptionLabel`.
template <class Layout> class HostedPage : public Layout, public ActivityPanel {
public:
    // Called by the window for activities of the table "activity_info".
    void setDate(int32_t hid, int32_t) override {
        operation_ = 0;
        showTexts(activityTime(hid, true), table("activity_info")[hid].s("activity_desc"));
    }
    // Called by the operator's window.
    void dataSource(const Value& given) override {
        operation_ = activityIn(given);
        if (const ActivityVO* activity = operation()) showTexts(ActivityUtil::period(*activity), activity->desc);
        Extension::goOn(*this, "dataSource", {fromValue(given)});
    }

protected:
    virtual void build() = 0;  // shows the state of the activity
    // The activity's present day, from 1; -1 when it isn't running.
    int32_t day() const { return dayOf(operation_); }
    static int32_t dayOf(int32_t operation) {
        if (!operation) return DateUtil::kfDayNum() + 1;
        const ActivityVO* activity = session<ActivityControlS>().withId(operation);
        return activity ? DateUtil::actDateNum(activity->awardTime, activity->overTime) : -1;
    }

    const ActivityVO* operation() const { return session<ActivityControlS>().withId(operation_); }

    int32_t operation_ = 0;  // the id of the operator's activity; 0 for one of the table

private:
    void showTexts(const std::string& period, const std::string& description) {
        this->periodLabel.text(period);
        this->descriptionLabel.text(description);
        build();
    }
};
