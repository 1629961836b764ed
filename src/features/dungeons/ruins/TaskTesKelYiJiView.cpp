#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "renwuyindao_teskelyijiUI.h"
#include "screens/alerts/OwnQuestion.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "world/player/Player.h"

namespace {

// Leads through the ruins.
class TaskTesKelYiJiView : public renwuyindao_teskelyijiUI {
public:
    TaskTesKelYiJiView() {
        award_.targetObj(0, width());
        click(but_tuichu, &TaskTesKelYiJiView::askToLeave);
        addEvent(Events::teskelyijifuben_over, [this](int32_t id) {
            if (id == fubenid_) end("已击杀");
        });
        addEvent(Events::sfubenshibai, [this] {
            if (parent()) end("已逃离");
        });
    }
    // The scene that was entered.
    void dataSource(const Value& scene) override {
        fubenid_ = FubenDataControl::dungeonOf(scene.i()), isOver_ = false;
        showBoss("已出现", Color::ALIVE);
        int32_t time = FubenDataControl::timeLeft();
        if (!time) return;
        setAwaditem(award_, table("script")[fubenid_]["rwydshow_item"], {});
        left_.start(time);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void showBoss(const char* state, uint32_t color) { lab_bosszt.text(state), lab_bosszt.color(color); }
    void end(const char* state) {
        isOver_ = true, question_.takeBack();
        showBoss(state, Color::RED);
    }
    void askToLeave() {
        if (isOver_) return leave();
        question_.ask(Texts::losesReward, leave);
    }
    static void leave() {
        SendEvent(Events::s_exitfuben);
        avatar().cancelAllPath();
    }

    int32_t fubenid_ = 0;
    bool isOver_ = false;  // there is no reward left to lose
    OwnQuestion question_;
    Countdown left_{lab_sj, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 4, 1, SlotLook{.offx = 2});
};

const Registered<TaskTesKelYiJiView> taskTesKelYiJiView;

}  // namespace
