#include "world/player/ZiDongZhanDou3DView.h"

#include "animations/GameClip2D.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Countdown.h"
#include "velm/UI3D.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/PlayerRoute.h"
#include "yimiaochuansongUI.h"

namespace {

constexpr int32_t lastLevelWithShoes = 72;

const TaskTrackItemVO* mainTask() { return session<TaskDataManager>().getTruckTask(); }

// Whether the game takes the player to the place of this task after a countdown, instead of letting him walk all the
// way. Some tasks do that when they were just accepted, others when they can be handed in.
bool isFlownTo(const TaskTrackItemVO* task) {
    constexpr int32_t whenAccepted = 1, whenDone = 2;
    if (!task) return false;
    if (task->autofly() == whenAccepted) return task->tState == TaskTrackItemVO::ACCEPTED;
    return task->autofly() == whenDone && task->tState == TaskTrackItemVO::DELIVER;
}

// Whether the player is on his way to such a task, and not to a goal that he has chosen on a map or in a list.
bool isOnWayTo(const TaskTrackItemVO* task) {
    return isFlownTo(task) && task->autoRoute() == session<PlayerRoute>().goal();
}

// Whether the player is offered his flying shoes, which take him to the goal at once.
bool hasShoes() {
    if (!session<PlayerRoute>().isGoing() || !MapUtil::isBaseScene() || MapUtil::iS_Teshu()) return false;
    const TaskTrackItemVO* task = mainTask();
    bool isOfferedByTask = task && task->autofly() > 0;
    return isOfferedByTask ? isFlownTo(task) : myself().lvl <= lastLevelWithShoes;
}

}  // namespace

// The countdown beside the banner. When it ends, the player is taken to the place of his task at once.
struct ShiMiaoChuanSong : yimiaochuansongUI {
    ShiMiaoChuanSong() {
        countdown.overHandler(then(&ShiMiaoChuanSong::fly));
        addEvent(Events::mobiletask_show, [this](bool on) {
            if (on) begin();
        });
    }
    void start(const AutoRouteVO& route) {
        goal = route;
        begin();
    }
    void stop() {
        countdown.stop();
        removeSelf();
    }

private:
    void begin() {
        constexpr int seconds = 6;
        countdown.start(seconds);
    }
    // Shows one second less than is left, so that the player also sees the 0.
    void showLeft(int64_t seconds) { timeLabel.fillIn(std::max<int64_t>(seconds - 1, 0)); }
    // While a window covers the countdown, it starts again, so that the player isn't taken away without having seen it.
    void fly() {
        if (!seesWorld()) return begin();
        stop();
        Prompts::Fly(goal);
    }

    AutoRouteVO goal;
    Countdown countdown{then(&ShiMiaoChuanSong::showLeft)};
};

ZiDongZhanDou3DView::ZiDongZhanDou3DView() : countdown_(make<ShiMiaoChuanSong>()) {
    showIf(false, flyButton, settingsButton);
    captionClip.alpha(0);  // `clips_` show the same words as an animation
    highlightClip.mouseEnabled = false;
    flyButton.addChild(highlightClip);
    highlightClip.setPosition(-1, -8);
    for (Button* button : {&flyButton, &settingsButton}) button->uirect = Rectangle{-30, 0, 110, 100};
    addEvent(Events::hookstatechange, [this](bool on) { on ? alertRoot(zhandou) : hideRoot(zhandou); });
    addEvent(Events::mobiletask_show, [this](bool on) { visible(on); });
    click(flyButton, [] { session<PlayerRoute>().exeFly(); });
    click(settingsButton, [] { UIopenManager::Open({"shiqu", 0, MenuParams::OPEN}); });
}

// Shows the banner for this mode: walking (xunlu) or fighting (zhandou) automatically.
void ZiDongZhanDou3DView::alertRoot(Mode mode) {
    hideRoot(mode == xunlu ? zhandou : xunlu);  // only one mode is shown at a time
    auto& clip = clips_[mode];
    if (!clip) {
        clip = make<GameClip2D>();
        clip->setSourcedata("effect", mode == xunlu ? "zidongxunlu" : "zidongzhandou", true);
        clip->setPosition(100, 75);
    }
    if (!parent()) UI3D::wrapperMainui().addChild(self());
    addChild(clip);
    bool isFlyingOffered = mode == xunlu && hasShoes();
    showIf(isFlyingOffered, flyButton);
    showIf(mode == zhandou, settingsButton);
    bool isFlownSoon = isFlyingOffered && isOnWayTo(mainTask());
    if (isFlownSoon) startCountdown();
    else if (mode == xunlu) countdown_->stop();
    captionClip.visible(true);
    constexpr double top = 235;  // above the lower edge of the screen
    standInColumn(*this, countdown_->parent() ? Rank::Bar : Rank::Work, Anchor::Far, top - height());
}

void ZiDongZhanDou3DView::startCountdown() {
    auto route = mainTask()->autoRoute();
    if (!route || countdown_->parent()) return;
    addChild(countdown_);
    countdown_->setPosition(flyButton.x() - countdown_->width() - 12, -20);
    countdown_->start(*route);
}

void ZiDongZhanDou3DView::hideRoot(Mode mode) {
    if (mode == xunlu) countdown_->stop();
    if (clips_[mode]) clips_[mode]->removeSelf();
    (mode == xunlu ? flyButton : settingsButton).visible(false);
    captionClip.visible(any(clips_, [](const auto& clip) { return clip && clip->parent(); }));
}
