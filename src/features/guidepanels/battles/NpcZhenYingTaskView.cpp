#include "gamedata/DateUtil.h"
#include "renwuyindao_zhenyingUI.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "velm/App.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"
#include "zhenyinUI.h"

namespace {

// Counts down over the scene from five.
class ZhenYingTishiView : public zhenyinUI {
public:
    ZhenYingTishiView() {
        mouseEnabled = mouseChildren = false;
        standInColumn(*this, Rank::Clock, Anchor::Near, 200);
        left_.overHandler(then([this] { close(); }));
        closesWithScene(*this);
    }
    void show() {
        App::getBottom().addChild(*this);  // windows cover it
        left_.start(5);
    }
    void close() {
        left_.stop();
        removeSelf();
    }

private:
    Countdown left_{then([this](int64_t seconds) {
        if (seconds) clip_num.index(static_cast<int>(seconds) - 1);
    })};
};

// Beside the battle of camps: who is ahead, and how long it lasts. In the end it leads out.
class NpcZhenYingTaskView : public renwuyindao_zhenyingUI {
public:
    NpcZhenYingTaskView() {
        click(but_tuichu, [] { SendEvent(Events::zhenying_exit); });
        left_.overHandler(then([this] { doOnce(3000, &NpcZhenYingTaskView::isOver); }));
        addEvent(Events::s_zhengyingtimes, &NpcZhenYingTaskView::upDate);
        followRanking(*this, list_xz, jfpm, lab_zjpaiming);
    }
    void dataSource(const Value&) override { upDate(); }
    void removedFromStage() override {
        left_.stop();
        clearTimer(&NpcZhenYingTaskView::isOver);
        renwuyindao_zhenyingUI::removedFromStage();
    }

private:
    void upDate() {
        if (!parent()) return;
        constexpr int32_t preparation = 60;  // as long as nobody has said more
        const auto& battle = session<Battlefield>();
        isFought_ = !battle.phase.type;
        gerenjifen.text(std::to_string(battle.phase.jifen));
        left_.start(battle.isTold() ? battle.left() : preparation);
    }
    // The server says so, and the player reads it before he is led out. Only when it doesn't, he goes by himself.
    void isOver() {
        if (isFought_ && !left_.left() && !session<WayOut>().isOpen()) SendEvent(Events::zhenying_exit);
    }
    // Every five minutes of the fight are counted in, also where a slow frame has left out a second.
    void showTime(int64_t seconds) {
        constexpr int64_t stretch = 300, warning = 5;
        int64_t toNext = seconds % stretch;
        auto& counter = session<ZhenYingTishiView>();
        if (isFought_ && seconds > warning && toNext && toNext <= warning && !counter.parent()) counter.show();
        lab_time.text(DateUtil::getPeriodTimes(seconds));
    }

    Countdown left_{then(&NpcZhenYingTaskView::showTime)};
    bool isFought_ = false;
};

const Registered<NpcZhenYingTaskView> npcZhenYingTaskView;
const Offer<&ZhenYingTishiView::show, &ZhenYingTishiView::close> countsIn;

}  // namespace
