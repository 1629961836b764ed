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

// Leads through the halls of Jialan. When their hours are over, it leads out.
class TaskGuideJiaLanView : public renwuyindao_jialanUI {
public:
    TaskGuideJiaLanView() {
        left_.overHandler(then(&TaskGuideJiaLanView::isOver));
        jisha.text(TaskUtil::RegTrakName(jisha.name, Color::GREEN_S));
        click(jisha, [this] {
            if (auto route = getAutoVobyTaskStr(jisha.name)) SendEvent(Events::player_automove, *route);
        });
        click(but_tuichu, &TaskGuideJiaLanView::leave);
    }
    // Whoever comes too late is led out as soon as he is there.
    void dataSource(const Value&) override {
        buttons_.find();
        left_.start(std::max(openLeft(MapUtil::here(), DateUtil::getMiaoNum()), 1));
    }
    void removedFromStage() override { left_.stop(); }

private:
    void leave() { SendEvent(Events::bigactivity_exit); }
    // It may go on with the next day.
    void isOver() {
        if (int32_t left = openLeft(MapUtil::here(), DateUtil::getMiaoNum())) left_.start(left);
        else leave();
    }

    FloorButtons buttons_{*this, btn_xiayiceng, but_tuichu};
    Countdown left_{time, DateUtil::getPeriodTimes};
};

const Registered<TaskGuideJiaLanView> taskGuideJiaLanView;

}  // namespace
