/*
 * Runs the experience bar to each new value and keeps a glowing clip at its tip. While a run is
 * under way, playerexpchange() queues further gains; otherwise it starts move() at once. arrived()
 * ends each run and takes the next gain from the queue. After a level the bar starts again from
 * zero, and a last run brings it to the present experience.
 */
#include "session/hud/ExpBar.h"

#include "animations/GameClip2D.h"
#include "gamedata/UserData.h"
#include "session/hud/events.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/events.h"
#include "zhukongUI.h"

namespace {

constexpr double margin = 6, begin = 6, textWidth = 500, seconds = 1;

double share(int64_t exp) {
    int64_t whole = myself().maxexp;
    return whole > 0 ? std::clamp(static_cast<double>(exp) / static_cast<double>(whole), 0., 1.) : 0;
}

}  // namespace

ExpBar::ExpBar(zhukongUI& panel) : panel_(panel), text_(panel.add<Label>()), growth_(make<GameClip2D>()) {
    text_.size(16), text_.align("center"), text_.setSize(textWidth, 18);
    text_.setPosition((panel.width() - textWidth) / 2, panel.jingyan_bar.y() - 4);
    growth_->setSourcedata("effect", "jinyanzengzhang", true);
    growth_->visible(false);
    panel.jingyan_bar.addChild(growth_);
    show();
    addEvent(Events::playerexpchange, &ExpBar::playerexpchange);
    // A lost link may have swallowed some.
    addEvent(Events::minmapChangeid, [this](int32_t) {
        if (!isTweenState_) show();
    });
}

void ExpBar::layOut(double left) {
    panel_.jingyan_bar.width(StageObj::startWidth - margin * 2);
    panel_.jingyan_bar.x(left + margin);
}

void ExpBar::show() {
    panel_.jingyan_bar.value(share(myself().exp));
    tell(myself().exp);
}

void ExpBar::playerexpchange(bool isLevel) {
    if (!isTweenState_) return move({myself().exp, isLevel});
    // Once a level waits in the queue, a plain gain behind it needs no run of its own, because the
    // last run to the present experience includes it.
    if (!isLevel && std::ranges::any_of(tweenExpArr_, &Gain::isLevel)) isShengyu_ = true;
    else tweenExpArr_.push_back({myself().exp, isLevel});
}

void ExpBar::move(Gain gain) {
    isTweenState_ = true;
    shown_ = gain;
    // A level fills the bar whatever its exp, for example from .8 to 1. Then arrived() empties it,
    // and with 30 of 200 the last run ends at .15.
    double to = gain.isLevel ? 1 : share(gain.exp);
    growth_->visible(true);
    growth_->setPosition(panel_.jingyan_bar.value() * panel_.jingyan_bar.bg.width(),
                         panel_.jingyan_bar.bg.height() / 2);
    Tween::to(*growth_, seconds, {.x = to * panel_.jingyan_bar.bg.width()});
    Tween::to(panel_.jingyan_bar, seconds, {.value = to}, then(&ExpBar::arrived));
}

void ExpBar::arrived() {
    growth_->visible(false);
    if (shown_.isLevel) panel_.jingyan_bar.value(0), growth_->x(begin);
    tell(shown_.exp);
    if (!tweenExpArr_.empty()) {
        Gain next = tweenExpArr_.front();
        tweenExpArr_.pop_front();
        return move(next);
    }
    isTweenState_ = false;
    // The exchange stands first so that the flag is cleared after a level too. Otherwise the run
    // below would be followed by a needless second one.
    if (!std::exchange(isShengyu_, false) && !shown_.isLevel) return;
    move({myself().exp, false});
    isTweenState_ = false;  // whatever comes now goes on from here
}

// Beyond the last level there is none to gather for.
void ExpBar::tell(int64_t exp) {
    int64_t whole = myself().maxexp;
    text_.text(std::to_string(exp) + (whole > 0 ? "/" + std::to_string(whole) : ""));
}
