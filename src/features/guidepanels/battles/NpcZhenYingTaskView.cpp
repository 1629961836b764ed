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

// Counts down from five to one with a large digit over the scene.
class ZhenYingTishiView : public zhenyinUI {
public:
    ZhenYingTishiView() {
        mouseEnabled = mouseChildren = false;
        standInColumn(*this, Rank::Clock, Anchor::Near, 200);
        timeLeft_.overHandler(then([this] { close(); }));
        closesWithScene(*this);
    }
    void show() {
        constexpr int seconds = 5;
        App::getBottom().addChild(*this);  // below all windows
        timeLeft_.start(seconds);
    }
    void close() {
        timeLeft_.stop();
        removeSelf();
    }

private:
    Countdown timeLeft_{then([this](int64_t seconds) {
        if (seconds) digitImage.index(static_cast<int>(seconds) - 1);
    })};
};

// The panel at the left edge of the screen during the battle of the camps (阵营大战). It shows the ranking and the time
// that is left. After the battle it takes the player out of the scene.
class NpcZhenYingTaskView : public renwuyindao_zhenyingUI {
public:
    NpcZhenYingTaskView() {
        click(leaveButton, [] { SendEvent(Events::zhenying_exit); });
        timeLeft_.overHandler(then([this] {
            constexpr int timeForServer = 3000;  // in milliseconds
            doOnce(timeForServer, &NpcZhenYingTaskView::leaveIfOver);
        }));
        addEvent(Events::s_zhengyingtimes, &NpcZhenYingTaskView::upDate);
        followRanking(*this, rankingList, noRankingImage, ownPlaceLabel);
    }
    void dataSource(const Value&) override { upDate(); }
    void removedFromStage() override {
        timeLeft_.stop();
        clearTimer(&NpcZhenYingTaskView::leaveIfOver);
        renwuyindao_zhenyingUI::removedFromStage();
    }

private:
    void upDate() {
        if (!parent()) return;
        constexpr int32_t usualPreparation = 60;  // in seconds, until the server has sent the time
        const auto& battle = session<Battlefield>();
        isFighting_ = !battle.phase.type;
        pointsLabel.text(std::to_string(battle.phase.jifen));
        timeLeft_.start(battle.isTold() ? battle.left() : usualPreparation);
    }
    // Usually the server reports the end, and the player can read the result before he leaves. If this message doesn't
    // come, the player is taken out without a result.
    void leaveIfOver() {
        bool isOver = isFighting_ && !timeLeft_.left();
        if (isOver && !session<WayOut>().isOpen()) SendEvent(Events::zhenying_exit);
    }
    // Shows the time that is left. During the battle a large digit counts the last five seconds before the time reaches
    // 10:00, 5:00 or another multiple of five minutes, but not before 0:00. The digit can start late, because a slow
    // frame may skip a second.
    void showTime(int64_t seconds) {
        constexpr int64_t interval = 300, countedSeconds = 5;
        int64_t toNext = seconds % interval;
        bool isShortBefore = seconds > countedSeconds && toNext && toNext <= countedSeconds;
        auto& counter = session<ZhenYingTishiView>();
        if (isFighting_ && isShortBefore && !counter.parent()) counter.show();
        timeLabel.text(DateUtil::getPeriodTimes(seconds));
    }

    Countdown timeLeft_{then(&NpcZhenYingTaskView::showTime)};
    bool isFighting_ = false;  // the preparation is over
};

const Registered<NpcZhenYingTaskView> npcZhenYingTaskView;
const Offer<&ZhenYingTishiView::show, &ZhenYingTishiView::close> countsIn;

}  // namespace
