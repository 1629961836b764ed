#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/dungeons/team/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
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
        left_ = table("kf_battle")[Map_SangShi].i("start_time");
        upDate(), tick();
        doLoop(1000, &TaskShangShiView::tick);
    }
    void removedFromStage() override {
        clearTimer(&TaskShangShiView::tick);
        renwuyindao_sangshiUI::removedFromStage();
    }

private:
    void upDate() { qian.text(fillIn(points_, {std::to_string(session<KuaFuDataControl>().sangShiData.jifen)})); }
    void tick() {
        time.text(DateUtil::getPeriodTimes(left_));
        if (left_-- <= 0) clearTimer(&TaskShangShiView::tick);
    }

    const std::string points_ = qian.text();
    int left_ = 0;
};

const Registered<TaskShangShiView> entered;

}  // namespace
