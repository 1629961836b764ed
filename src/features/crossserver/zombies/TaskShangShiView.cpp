#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/dungeons/team/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_sangshiUI.h"
#include "world/notices/events.h"

namespace {

// Beside a siege of the dead: the player's points, and how long it lasts.
class TaskShangShiView : public renwuyindao_sangshiUI {
public:
    TaskShangShiView() {
        constexpr int32_t sure = 215082;
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit, true, language(sure)); });
        addEvent(Events::sangshiuptate, &TaskShangShiView::upDate);
    }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().clearData();
        upDate(), tick();
        doLoop(1000, &TaskShangShiView::tick);
    }
    void removedFromStage() override { clearTimer(&TaskShangShiView::tick); }

private:
    void upDate() { qian.text(fillIn(points_, {std::to_string(session<KuaFuDataControl>().sangShiData.jifen)})); }
    void tick() { time.text(DateUtil::getPeriodTimes(session<KuaFuDataControl>().battle(Map_SangShi).toEnd())); }

    const std::string points_ = qian.text();
};

const Registered<TaskShangShiView> taskShangShiView;

}  // namespace
