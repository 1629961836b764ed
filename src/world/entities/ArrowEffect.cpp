/*
 * Moves a skill's effect in a straight line towards the target, timed by the clock, and then calls
 * back; the flight holds a pointer to itself to stay alive until then.
 */
#include "world/entities/ArrowEffect.h"

#include "base/clock.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapUtil.h"

#include <cmath>

void ArrowEffect::play(int32_t skill, MapPoint from, MapPoint to, Callback reached) {
    constexpr double longest = 600, nearby = 60;  // pixels; what is farther away takes no longer
    double distance = std::min(std::hypot(to.x - from.x, to.y - from.y), longest);
    // Pixels per millisecond: 1500 in the table gives 1, so 300 pixels take 300 ms, while 900 are
    // cut to 600 and take 600 ms.
    double speed = table("skill")[skill].d("speed") / 1500;
    if (distance <= nearby || speed <= 0) return reached();
    auto arrow = make<ArrowEffect>(skill, from, to, std::floor(distance / speed), reached);
    arrow->self_ = arrow;
}

ArrowEffect::ArrowEffect(int32_t skill, MapPoint from, MapPoint to, double time, Callback reached)
    : effect_(EffectUtil::getEffect(table("skill")[skill].s("jid"))),
      from_(from),
      to_(to),
      start_(CacheTimer::time),
      time_(time),
      reached_(std::move(reached)) {
    // Without an effect nothing is drawn, but the flight still takes its time and calls back.
    if (effect_) {
        effect_->rotationZ(MapUtil::getArrowRotation(from, to));
        session<ThingSprite>().addeff(effect_, true);
    }
    fly();
    doFrameLoop(1, &ArrowEffect::fly);
}

void ArrowEffect::fly() {
    double way = (CacheTimer::time - start_) / time_;
    if (effect_) {
        constexpr double height = 50;  // it leaves from the hands
        effect_->setPosition(from_.x + (to_.x - from_.x) * way, -2 * (from_.y + (to_.y - from_.y) * way) + height);
    }
    if (way < 1) return;
    if (effect_) effect_->removeFromLayer();
    reached_();
    // Comes last because it can destroy this object, including the callback that has just run.
    self_.reset();
}
