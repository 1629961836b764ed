/*
 * Each frame upDate either turns an offset around the animal or closes part of the gap to it,
 * depending on its movement and isLate_. Without an effect of that name the loop never starts, so
 * upDate can use effect_ unchecked. The animal is held by reference and must outlive this object.
 */
#include "world/entities/TejieEff.h"

#include "animations/AnConst.h"
#include "engine/effects/EffectUtil.h"
#include "script/session.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"

#include <numbers>

namespace {

constexpr double aside = 50, high = 200, turn = 3 * std::numbers::pi / 180;  // a frame
constexpr double farX = 250, farY = 100;  // from where it rested last, so that it has to catch up

}  // namespace

TejieEff::TejieEff(Animal& target, const std::string& name, int side)
    : target_(target), effect_(EffectUtil::getEffect(name)), px_(30 * side) {
    if (!effect_) return;
    effect_->setPosition(target.x() + 10, high - 2 * target.y());
    session<ThingSprite>().addeff(effect_, true);
    doFrameLoop(1, &TejieEff::upDate);
}
TejieEff::~TejieEff() {
    if (effect_) effect_->removeFromLayer();
}

void TejieEff::upDate() {
    effect_->visible(target_.isSeen() && target_.showsEffects());
    double side = target_.Dir() >= AnConst::DOWN ? aside : -aside, x = target_.x(), y = target_.y();
    if (!isLate_ && !target_.animalMove.moving) {
        double turned = px_ * std::cos(turn) - py_ * std::sin(turn);
        py_ = px_ * std::sin(turn) + py_ * std::cos(turn), px_ = turned;
        effect_->setPosition(px_ + side + x, 1.2 * py_ + high - 2 * y);
        if (!std::exchange(hasRested_, true)) restX_ = x, restY_ = y;
        // Stopping 260 pixels sideways from restX_ sets this, so the glide goes on although the
        // target stands, until both gaps are below 1.
        isLate_ = std::abs(x - restX_) > farX || std::abs(y - restY_) > farY;
        return;
    }
    // dy is in map pixels, two layer units each, so dy / 4 closes an eighth of the gap, just like
    // dx / 8.
    double dx = x + side - effect_->x() + px_, dy = y - high / 2 + effect_->y() / 2;
    if (std::abs(dx) < 1 && std::abs(dy) < 1) isLate_ = false, restX_ = x, restY_ = y;
    else effect_->setPosition(effect_->x() + dx / 8, effect_->y() - dy / 4);
}
