#pragma once
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/ActivityTime.h"

// Tells the page, and whoever listens by the window that has it now: behind the event's name stands "2" for one of the
// server's own, and "2_hefu" for that of a merged server.
template <class... T> void tellHosts(EventOf<T...> event, std::initializer_list<int32_t> activities, T... values) {
    SendEvent(event, values...);
    for (int32_t hid : activities) {
        if (!session<XinHuoDongGanS>().ActivityHave(hid)) continue;
        std::string name(event.name);
        name += XinHuoDongGanS::isOpenOrHefu(hid) ? "2_hefu" : "2";
        return SendEvent(EventOf<T...>{{name}}, values...);
    }
}

// A page that stands in the operator's window as well as in those of the server's own activities. In its layout `time`
// says when the activity runs, and `shuoming` what it is about.
template <class Layout> class HostedPage : public Layout, public ActivityPanel {
public:
    void setDate(int32_t hid, int32_t) override {
        operation_ = 0;
        head(activityTime(hid, true), table("activity_info")[hid].s("activity_desc"));
    }
    void dataSource(const Value& given) override {
        operation_ = activityIn(given);
        if (const ActivityVO* activity = operation()) head(ActivityUtil::period(*activity), activity->desc);
        Extension::goOn(*this, "dataSource", {fromValue(given)});
    }

protected:
    virtual void build() = 0;
    // Which day of the activity it is, from 1; -1 when it doesn't run.
    int32_t day() const { return dayOf(operation_); }
    static int32_t dayOf(int32_t operation) {
        const ActivityVO* activity = session<ActivityControlS>().withId(operation);
        if (operation && !activity) return -1;
        return activity ? DateUtil::actDateNum(activity->awardTime, activity->overTime) : DateUtil::kfDayNum() + 1;
    }

    const ActivityVO* operation() const { return session<ActivityControlS>().withId(operation_); }

    int32_t operation_ = 0;  // of the operator; 0 for one of the server's own

private:
    void head(const std::string& times, const std::string& words) {
        this->time.text(times);
        this->shuoming.text(words);
        build();
    }
};
