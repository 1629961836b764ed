#include "gamedata/DateUtil.h"
#include "script/registry.h"
#include "session/events.h"
#include "session/hud/events.h"

namespace {

// Knows which event of today runs or comes next, and shows its button on the main screen as long as it runs.
class HuoDongNew : public Owner {
public:
    HuoDongNew() { addEvent(Events::UPDATE_HUODONG_PROMPT, &HuoDongNew::showHuodong); }
    void start() override { doOnce(afterEntry, &HuoDongNew::showHuodong); }

private:
    static constexpr int afterEntry = 4000;  // the buttons are there by then

    void showHuodong() {
        Value event = DateUtil::getBeingOpenActivityData();
        bool isComing = event["next"].truthy();
        SendEvent(Events::update_meirihuodong, event, !event.isNull() && !isComing);
        if (event.isNull()) return clearTimer(&HuoDongNew::showHuodong);
        doOnce(secondsUntil(event["open_time"][isComing ? 0 : 1].i()) * 1000, &HuoDongNew::showHuodong);
    }
    // A time of the day that is over already is tomorrow's.
    static int32_t secondsUntil(int32_t hhmm) {
        constexpr int32_t day = 86400;
        int32_t left = DateUtil::getTimeMint(hhmm) * 60 - DateUtil::getMiaoNum();
        return (left > 0 ? left : left + day) + 1;
    }
};
const Controller<HuoDongNew> huoDongNew;

}  // namespace
