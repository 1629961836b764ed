#include "session/NewHeroZhaoHuan.h"

#include "animations/AnConst.h"
#include "combat/FightControl.h"
#include "screens/alerts/alerts.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Tween.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/Player.h"

namespace {

constexpr int stepTime = 600, glance = 100;

}  // namespace

NewHeroZhaoHuan::NewHeroZhaoHuan() {
    digits_.setPosition(clip_daojishi.x(), clip_daojishi.y());
    clip_daojishi.removeSelf();
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::Bar, Anchor::Middle, 80);
    sceneLeft().add(then([this] { closeView(true); }));
    addEvent(Events::player_cancemove, [this] {
        if (kind_ == ChangeClass && stands_) closeView(true);  // he can't walk away, but he wants to
    });
}

bool NewHeroZhaoHuan::showView(Order action, Kind kind, int steps, Ending ending) {
    if (isShown_) return false;
    isShown_ = true;
    session<FightControl>().isAtWork = ending == Ends;
    action_ = std::move(action);
    kind_ = kind;
    ending_ = ending;
    left_ = steps;
    begun_ = 1;
    stands_ = false;
    if (kind == ChangeClass) avatar().stopAction = true;
    UIBase3D* titles[] = {&zhaohuan, &zhuanzhi, &zhanling, &pinzhi, &chaijian};
    for (size_t i = 0; i < std::size(titles); ++i) titles[i]->visible(i == static_cast<size_t>(kind));
    App::addChild(self());
    bar_s.value(0);
    digits_.text(std::to_string(left_));
    fill();
    doLoop(stepTime, &NewHeroZhaoHuan::step);
    doLoop(glance, &NewHeroZhaoHuan::watch);
    return true;
}

// Whoever walks away, strikes or falls does something else. His last step or spell may have to end first.
void NewHeroZhaoHuan::watch() {
    bool isBusy = AnConst::isMoving(avatar().Action()) || avatar().attack.isPlaying();
    if (avatar().isDied() || (isBusy && stands_)) closeView(true);
    stands_ |= !isBusy;
}

void NewHeroZhaoHuan::step() {
    if (left_ <= 0) {
        clearTimer(&NewHeroZhaoHuan::step);
        std::exchange(action_, {})();
        ending_ = Ends;
        return closeView(true);
    }
    --left_;
    ++begun_;
    digits_.text(std::to_string(left_));
    fill();
}

void NewHeroZhaoHuan::fill() {
    double share = left_ > 0 ? std::min(1., double(begun_) / left_) : 1;
    Tween::to(bar_s, 1, {.value = share}, {}, Ease::linear);
}

void NewHeroZhaoHuan::closeView(bool force) {
    if (!force || !isShown_ || ending_ == Stays) return;
    isShown_ = session<FightControl>().isAtWork = false;
    bar_s.value(0);
    removeSelf();
    clearTimer(&NewHeroZhaoHuan::step);
    clearTimer(&NewHeroZhaoHuan::watch);
    if (kind_ == ChangeClass) {
        avatar().stopAction = false;
        if (action_) Alert("转职已中断");
    }
    action_ = {};
    if (std::exchange(needSend, false) && kind_ == Occupy) SendEvent(Events::longcheng_zhanling, 10, 0);
}

static const OfferAs waiting[] = {
    {"NewHeroZhaoHuan.showView",
     [](Order action, NewHeroZhaoHuan::Kind kind, int steps, NewHeroZhaoHuan::Ending ending) {
         session<NewHeroZhaoHuan>().showView(action, kind, steps, ending);
     },
     0, 3, 1},
    {"NewHeroZhaoHuan.closeView", [](bool force) { session<NewHeroZhaoHuan>().closeView(force); }, false},
    {"NewHeroZhaoHuan.isShow", Told{[] { return session<NewHeroZhaoHuan>().parent() != nullptr; }}},
    {"NewHeroZhaoHuan.needSend", &NewHeroZhaoHuan::needSend},
    {"NewHeroZhaoHuan.needSend=", [](bool on) { session<NewHeroZhaoHuan>().needSend = on; }}};
