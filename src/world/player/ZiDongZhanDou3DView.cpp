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

constexpr int32_t lastLevelWithShoes = 72;  // from then on one walks

const TaskTrackItemVO* mainTask() { return session<TaskDataManager>().getTruckTask(); }

// Some tasks bring the player to their place by themselves: 1 once they are accepted, 2 when they are done.
bool isFlownTo(const TaskTrackItemVO* task) {
    return task && ((task->autofly() == 1 && task->tState == TaskTrackItemVO::ACCEPTED) ||
                    (task->autofly() == 2 && task->tState == TaskTrackItemVO::DELIVER));
}

// What a map or another task wants of him isn't cut short.
bool isOnWayTo(const TaskTrackItemVO* task) {
    return isFlownTo(task) && task->autoRoute() == session<PlayerRoute>().goal();
}

bool hasShoes() {
    if (!session<PlayerRoute>().isGoing() || !MapUtil::isBaseScene() || MapUtil::iS_Teshu()) return false;
    const TaskTrackItemVO* task = mainTask();
    return task && task->autofly() > 0 ? isFlownTo(task) : myself().lvl <= lastLevelWithShoes;
}

}  // namespace

// Brings the player to the place of his task when he hasn't got there in time.
struct ShiMiaoChuanSong : yimiaochuansongUI {
    ShiMiaoChuanSong() {
        left.overHandler(then(&ShiMiaoChuanSong::fly));
        addEvent(Events::mobiletask_show, [this](bool on) {
            if (on) begin();
        });
    }
    void vodata(const AutoRouteVO& goal) {
        vo = goal;
        begin();
    }
    void stop() {
        left.stop();
        removeSelf();
    }

private:
    void begin() { left.start(6); }
    void showLeft(int64_t seconds) { lab_time.fillIn(std::max<int64_t>(seconds - 1, 0)); }  // 0 is read, too
    // Nobody is taken away from a window behind which he doesn't see this.
    void fly() {
        if (!seesWorld()) return begin();
        stop();
        Prompts::Fly(vo);
    }

    AutoRouteVO vo;
    Countdown left{then(&ShiMiaoChuanSong::showLeft)};
};

ZiDongZhanDou3DView::ZiDongZhanDou3DView() : countdown_(make<ShiMiaoChuanSong>()) {
    showIf(false, btn_feixie, btn_shezhi);
    clip_xunlu.alpha(0);  // words that move take its place
    clip_feixie.mouseEnabled = false;
    btn_feixie.addChild(clip_feixie);
    clip_feixie.setPosition(-1, -8);
    for (Button* button : {&btn_feixie, &btn_shezhi}) button->uirect = Rectangle{-30, 0, 110, 100};
    addEvent(Events::hookstatechange, [this](bool on) { on ? alertRoot(zhandou) : hideRoot(zhandou); });
    addEvent(Events::mobiletask_show, [this](bool on) { visible(on); });
    click(btn_feixie, [] { session<PlayerRoute>().exeFly(); });
    click(btn_shezhi, [] { UIopenManager::Open({"shiqu", 0, MenuParams::OPEN}); });
}

void ZiDongZhanDou3DView::alertRoot(Mode mode) {
    hideRoot(mode == xunlu ? zhandou : xunlu);
    auto& clip = dic_[mode];
    if (!clip) {
        clip = make<GameClip2D>();
        clip->setSourcedata("effect", mode == xunlu ? "zidongxunlu" : "zidongzhandou", true);
        clip->setPosition(100, 75);
    }
    if (!parent()) UI3D::wrapperMainui().addChild(self());
    addChild(clip);
    showIf(mode == xunlu && hasShoes(), btn_feixie);
    if (mode == xunlu) hasShoes() && isOnWayTo(mainTask()) ? startCountdown() : countdown_->stop();
    showIf(mode == zhandou, btn_shezhi);
    clip_xunlu.visible(true);
    standInColumn(*this, countdown_->parent() ? Rank::Bar : Rank::Work, Anchor::Far, 235 - height());
}

void ZiDongZhanDou3DView::startCountdown() {
    auto route = mainTask()->autoRoute();
    if (!route || countdown_->parent()) return;
    addChild(countdown_);
    countdown_->setPosition(btn_feixie.x() - countdown_->width() - 12,
                            -20);  // beside: above the banner there is no room
    countdown_->vodata(*route);
}

void ZiDongZhanDou3DView::hideRoot(Mode mode) {
    if (mode == xunlu) countdown_->stop();
    if (dic_[mode]) dic_[mode]->removeSelf();
    (mode == xunlu ? btn_feixie : btn_shezhi).visible(false);
    clip_xunlu.visible(any(dic_, [](const auto& clip) { return clip && clip->parent(); }));
}
