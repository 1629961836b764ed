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

// The panel that is shown in the ruins. It says whether their boss is alive, and shows the time that is left and the
// reward.
class TaskTesKelYiJiView : public renwuyindao_teskelyijiUI {
public:
    TaskTesKelYiJiView() {
        award_.targetObj(0, width());
        click(leaveButton, [] { SendEvent(Events::s_exitfuben); });
        addEvent(Events::teskelyijifuben_over, &TaskTesKelYiJiView::end);
        addEvent(Events::sfubenshibai, [this] {
            if (parent()) showBoss("已逃离", Color::RED);
        });
    }
    // Shows the panel for a scene of the ruins. `scene` is the number of the scene.
    void dataSource(const Value& scene) override {
        fubenid_ = FubenDataControl::dungeonOf(scene.i());
        showBoss("已出现", Color::ALIVE);
        int32_t seconds = FubenDataControl::timeLeft();
        if (!seconds) return;
        setAwaditem(award_, table("script")[fubenid_]["rwydshow_item"], {});
        countdown_.start(seconds);
    }
    void removedFromStage() override { countdown_.stop(); }

private:
    // The boss is dead. The player is led out after half a minute, so that he can pick up the items.
    void end(int32_t dungeon) {
        constexpr int32_t secondsToLeave = 30;
        if (dungeon != fubenid_ || !parent()) return;
        showBoss("已击杀", Color::RED);
        countdown_.stop();
        session<WayOut>().open(secondsToLeave, Events::s_exitfuben, timeLabel);
    }
    void showBoss(const char* state, uint32_t color) {
        bossLabel.text(state);
        bossLabel.color(color);
    }

    int32_t fubenid_ = 0;
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 1, SlotLook{.offx = 2});
};

const Registered<TaskTesKelYiJiView> taskTesKelYiJiView;

}  // namespace
