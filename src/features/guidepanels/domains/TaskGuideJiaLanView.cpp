#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/SceneHours.h"
#include "renwuyindao_jialanUI.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "session/guide/floors.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// The panel at the left edge of the screen in the halls of Jialan, which are open at some hours of the day. When they
// close, the player is taken out.
class TaskGuideJiaLanView : public renwuyindao_jialanUI {
public:
    TaskGuideJiaLanView() {
        timeLeft_.overHandler(then(&TaskGuideJiaLanView::timeIsUp));
        goalLabel.text(TaskUtil::RegTrakName(goalLabel.name, Color::GREEN_S));
        click(goalLabel, [this] {
            // In the layout the name of this label is a text that contains the place, such as "(scene,monster,0,0)".
            auto route = getAutoVobyTaskStr(goalLabel.name);
            if (route) SendEvent(Events::player_automove, *route);
        });
        click(leaveButton, &TaskGuideJiaLanView::leave);
    }
    // If the halls are closed already, the countdown lasts one second, and then the player is taken out.
    void dataSource(const Value&) override {
        buttons_.find();
        timeLeft_.start(std::max(openLeft(MapUtil::here(), DateUtil::getMiaoNum()), 1));
    }
    void removedFromStage() override { timeLeft_.stop(); }

private:
    void leave() { SendEvent(Events::bigactivity_exit); }
    // If the halls stay open after midnight, the countdown begins again.
    void timeIsUp() {
        int32_t secondsLeft = openLeft(MapUtil::here(), DateUtil::getMiaoNum());
        if (secondsLeft) timeLeft_.start(secondsLeft);
        else leave();
    }

    FloorButtons buttons_{*this, nextHallButton, leaveButton};
    Countdown timeLeft_{timeLabel, DateUtil::getPeriodTimes};
};

const Registered<TaskGuideJiaLanView> taskGuideJiaLanView;

}  // namespace
