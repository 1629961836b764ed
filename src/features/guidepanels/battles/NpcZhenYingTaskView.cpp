#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_zhenyingUI.h"
#include "script/session.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "world/events.h"
#include "world/notices/events.h"
#include "zhenyinUI.h"

namespace {

// Counts down over the scene from five.
class ZhenYingTishiView : public zhenyinUI {
public:
    ZhenYingTishiView() {
        mouseEnabled = mouseChildren = false;
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            if (scene == MAP_ZHENGFENG) close();
        });
    }
    void show() {
        counter_ = 5;
        clip_num.index(counter_ - 1);
        setPosition((StageObj::startWidth - width()) / 2, 200);
        DialogManager::current().getTopBox().addChild(*this);
        doLoop(1000, &ZhenYingTishiView::tick);
    }
    void close() { clearTimer(&ZhenYingTishiView::tick), removeSelf(); }

private:
    void tick() {
        if (--counter_ <= 0) close();
        else clip_num.index(counter_ - 1);
    }
    int counter_ = 0;
};

// Beside the battle of camps: who is ahead, and how long it lasts. In the end it leads out.
class NpcZhenYingTaskView : public renwuyindao_zhenyingUI {
public:
    NpcZhenYingTaskView() {
        click(but_tuichu, [] { SendEvent(Events::zhenying_exit, true); });
        addEvent(Events::s_zhengyingtimes, &NpcZhenYingTaskView::upDate);
        addEvent(Events::s_zhenyinglistdatas, &NpcZhenYingTaskView::ranked);
    }
    void dataSource(const Value&) override {
        const auto& ranks = session<Battlefield>().ranks;
        ranked(ranks, ownPlace(ranks));
        upDate();
    }
    void removedFromStage() override {
        clearTimer(&NpcZhenYingTaskView::tick);
        renwuyindao_zhenyingUI::removedFromStage();
    }

private:
    void ranked(const std::vector<BattleRank>& ranks, int32_t place) {
        showRanking(list_xz, jfpm, lab_zjpaiming, ranks, place);
    }
    void upDate() {
        if (!parent()) return;
        constexpr int32_t preparation = 60;  // as long as nobody has said more
        const auto& battle = session<Battlefield>();
        isFought_ = !battle.phase.type;
        gerenjifen.text(std::to_string(battle.phase.jifen));
        showTime(isFought_ || battle.left() ? battle.left() : preparation);
        doLoop(1000, &NpcZhenYingTaskView::tick);
    }
    void tick() {
        int32_t told = session<Battlefield>().left();
        if (left_) return showTime(isFought_ || told ? told : left_ - 1);
        clearTimer(&NpcZhenYingTaskView::tick);
        if (isFought_) SendEvent(Events::zhenying_exit);
    }
    // Every five minutes of the fight are counted in.
    void showTime(int32_t seconds) {
        constexpr int32_t stretch = 300, warning = 5;
        bool isNew = std::exchange(left_, seconds) != seconds;
        if (isFought_ && isNew && seconds > warning && seconds % stretch == warning)
            session<ZhenYingTishiView>().show();
        lab_time.text(DateUtil::getPeriodTimes(seconds));
    }

    int32_t left_ = 0;
    bool isFought_ = false;
};

const Registered<NpcZhenYingTaskView> npcZhenYingTaskView;

}  // namespace
