#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "renwuyindao_teskelyijiUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "world/notices/WayOut.h"

namespace {

// Leads through the ruins.
class TaskTesKelYiJiView : public renwuyindao_teskelyijiUI {
public:
    TaskTesKelYiJiView() {
        award_.targetObj(0, width());
        click(but_tuichu, [] { SendEvent(Events::s_exitfuben); });
        addEvent(Events::teskelyijifuben_over, [this](int32_t id) {
            constexpr int32_t toLeave = 30;  // nobody else comes, but it may have left something
            if (id != fubenid_ || !parent()) return;
            showBoss("已击杀", Color::RED);
            left_.stop();
            session<WayOut>().open(toLeave, Events::s_exitfuben, lab_sj);
        });
        addEvent(Events::sfubenshibai, [this] {
            if (parent()) showBoss("已逃离", Color::RED);
        });
    }
    // The scene that was entered.
    void dataSource(const Value& scene) override {
        fubenid_ = FubenDataControl::dungeonOf(scene.i());
        showBoss("已出现", Color::ALIVE);
        int32_t time = FubenDataControl::timeLeft();
        if (!time) return;
        setAwaditem(award_, table("script")[fubenid_]["rwydshow_item"], {});
        left_.start(time);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void showBoss(const char* state, uint32_t color) {
        lab_bosszt.text(state);
        lab_bosszt.color(color);
    }

    int32_t fubenid_ = 0;
    Countdown left_{lab_sj, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 4, 1, SlotLook{.offx = 2});
};

const Registered<TaskTesKelYiJiView> taskTesKelYiJiView;

}  // namespace
