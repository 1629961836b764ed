/*
 * Runs one aiming gesture from press to release. bengin() remembers the finger and the time,
 * move() turns that finger's offset from the pad's centre into a direction, and release() sends
 * the result. The stage listeners stay registered throughout, so finger_ decides which events
 * count.
 */
#include "combat/AimPad.h"

#include "base/clock.h"
#include "combat/events.h"
#include "engine/effects/EffectUtil.h"
#include "velm/App.h"
#include "velm/Image.h"
#include "velm/UIMouseMgr.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

AimPad::AimPad() : ground_(add<Image>("png.comp.btn.shifa2")), knob_(add<Image>("png.comp.btn.shifa1")) {
    for (Image* part : {&ground_, &knob_}) part->offsetX(.5), part->offsetY(.5), part->mouseEnabled = false;
    UIMouseMgr::stage.add(UIEvent::mouseMove, then(&AimPad::move));
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&AimPad::release));
}

void AimPad::bengin(const UIMouseEvent& event) {
    UIPoint place = StageObj::toUI(event.place);
    finger_ = event.touchPointID, pressedAt_ = CacheTimer::time;
    setPosition(place.x, place.y);
    knob_.setPosition();
    App::getBottom().addChild(self());
    if (!fangxiang_) fangxiang_ = EffectUtil::getEffect("ZS_ymcs_fx");
    if (fangxiang_) avatar().body->addChild(fangxiang_);
    turn(avatar().Dir());
    takeOver();
}

// Direction 1 gives 360 degrees and 3 gives 270: each step up turns the arrow back by 45.
void AimPad::turn(int direction) {
    isdir_ = direction;
    if (fangxiang_) fangxiang_->rotationZ((9 - direction) * 45);
}

void AimPad::move(const UIMouseEvent& event) {
    constexpr double reach = 70;
    if (event.touchPointID != finger_) return;
    UIPoint place = StageObj::toUI(event.place);
    double dx = place.x - x(), dy = place.y - y(), away = std::hypot(dx, dy);
    // In the left half of the stage the last direction stays. The distance check also prevents a
    // division by zero below.
    if (place.x < StageObj::startWidth / 2 || away < 1) return;
    UIMouseMgr::cancelClick(finger_);  // it may end over another skill
    // Keeps the knob within reach: at 140 pixels the share is 0.5, up to 70 it is 1.
    double share = std::min(away, reach) / away;
    knob_.setPosition(dx * share, dy * share);
    turn(MapUtil::getDirByPixel({0, 0}, {dx, dy}));
}

void AimPad::release(const UIMouseEvent& event) {
    constexpr double tap = 100;  // milliseconds: whoever only taps charges ahead
    if (event.touchPointID != finger_) return;
    finger_ = -1;
    removeSelf();
    // The arrow hangs on the avatar's body, so removing the pad doesn't remove it.
    if (fangxiang_) fangxiang_->removeSelf();
    SendEvent(Events::skill_yeman, CacheTimer::time - pressedAt_ < tap ? avatar().Dir() : isdir_);
}
