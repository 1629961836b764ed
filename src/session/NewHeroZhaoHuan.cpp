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

constexpr int stepTime = 600, watchPause = 100;  // milliseconds

}  // namespace

NewHeroZhaoHuan::NewHeroZhaoHuan() {
    digits_.setPosition(countdownClip.x(), countdownClip.y());
    countdownClip.removeSelf();
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::Bar, Anchor::Middle, 80);
    sceneLeft().add(then([this] { closeView(true); }));
    // During a change of the class the role can't move. If the player tries to, the change is cancelled.
    addEvent(Events::player_cancemove, [this] {
        if (kind_ == ChangeClass && hasStopped_) closeView(true);
    });
}

// Shows the progress bar for an action, which is carried out at its end. Returns false if another bar is running.
bool NewHeroZhaoHuan::showView(Order action, Kind kind, int steps, Ending ending) {
    if (isShown_) return false;
    isShown_ = true;
    session<FightControl>().isAtWork = ending == Ends;  // no skill is used automatically, because that would cancel it
    action_ = std::move(action);
    kind_ = kind;
    ending_ = ending;
    stepsLeft_ = steps;
    stepsBegun_ = 1;
    hasStopped_ = false;
    if (kind == ChangeClass) avatar().stopAction = true;
    UIBase3D* titles[] = {&summonLabel, &changeClassLabel, &occupyLabel, &buildLabel, &demolishLabel};  // as in Kind
    for (size_t i = 0; i < std::size(titles); ++i) titles[i]->visible(i == static_cast<size_t>(kind));
    App::addChild(self());
    progressBar.value(0);
    digits_.text(std::to_string(stepsLeft_));
    fill();
    doLoop(stepTime, &NewHeroZhaoHuan::step);
    doLoop(watchPause, &NewHeroZhaoHuan::watch);
    return true;
}

// Cancels the action when the role walks, attacks or dies. At the beginning the role may still be in the last step or
// blow, which doesn't count.
void NewHeroZhaoHuan::watch() {
    bool isBusy = AnConst::isMoving(avatar().Action()) || avatar().attack.isPlaying();
    if (avatar().isDied() || (isBusy && hasStopped_)) closeView(true);
    if (!isBusy) hasStopped_ = true;
}

// Called when a step of the progress bar is over. After the last one the action is carried out.
void NewHeroZhaoHuan::step() {
    if (stepsLeft_ <= 0) {
        clearTimer(&NewHeroZhaoHuan::step);
        LaterOrder action = std::exchange(action_, {});
        action();
        ending_ = Ends;  // allows closeView() to hide the bar
        return closeView(true);
    }
    --stepsLeft_;
    ++stepsBegun_;
    digits_.text(std::to_string(stepsLeft_));
    fill();
}

void NewHeroZhaoHuan::fill() {
    double share = stepsLeft_ > 0 ? std::min(1., double(stepsBegun_) / stepsLeft_) : 1;
    Tween::to(progressBar, 1, {.value = share}, {}, Ease::linear);
}

// Hides the progress bar, and cancels the action if it wasn't carried out yet. Some actions can't be cancelled; they
// have the ending `Stays`.
void NewHeroZhaoHuan::closeView(bool force) {
    if (!force || !isShown_ || ending_ == Stays) return;
    isShown_ = session<FightControl>().isAtWork = false;
    progressBar.value(0);
    removeSelf();
    clearTimer(&NewHeroZhaoHuan::step);
    clearTimer(&NewHeroZhaoHuan::watch);
    if (kind_ == ChangeClass) {
        avatar().stopAction = false;
        if (action_) Alert("转职已中断");  // it wasn't carried out
    }
    action_ = {};
    bool givesUpOccupation = needSend && kind_ == Occupy;
    needSend = false;
    constexpr int32_t givesUp = 10;
    if (givesUpOccupation) SendEvent(Events::longcheng_zhanling, givesUp, 0);  // tells the server
}

static const OfferAs progressBarCalls[] = {
    {"NewHeroZhaoHuan.showView",
     [](Order action, NewHeroZhaoHuan::Kind kind, int steps, NewHeroZhaoHuan::Ending ending) {
         session<NewHeroZhaoHuan>().showView(action, kind, steps, ending);
     },
     0, 3, 1},
    {"NewHeroZhaoHuan.closeView", [](bool force) { session<NewHeroZhaoHuan>().closeView(force); }, false},
    {"NewHeroZhaoHuan.isShow", Told{[] { return session<NewHeroZhaoHuan>().parent() != nullptr; }}},
    {"NewHeroZhaoHuan.needSend", &NewHeroZhaoHuan::needSend},
    {"NewHeroZhaoHuan.needSend=", [](bool on) { session<NewHeroZhaoHuan>().needSend = on; }}};
