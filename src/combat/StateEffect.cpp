#include "combat/StateEffect.h"

#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/StateVO.h"
#include "world/entities/Animal.h"
#include "world/entities/GameClip2D.h"

namespace {

// A clip that turns around him, on and on.
std::shared_ptr<Node3D> clipOf(const StateVO& state, const std::string& source) {
    constexpr int32_t ofEffects = 10;
    auto clip = make<GameClip2D>();
    clip->setSourcedata(state.id == ofEffects ? "effect" : "player", source, true);
    clip->frameSpeed = 150;
    clip->scaleX(.8), clip->scaleY(1.6);
    return clip;
}

bool isClip(int32_t state) { return state == 10 || (state >= 56 && state <= 59); }
bool isBelow(int32_t state) { return state == 23 || state == 5; }

}  // namespace

std::shared_ptr<Owner> StateEffect::create(Animal& animal, const StateVO& state) {
    std::string source = table("state")[state.id].s("src");
    if (source.empty()) return nullptr;
    std::shared_ptr<Node3D> shown = isClip(state.id) ? clipOf(state, source) : EffectUtil::getEffect(source);
    if (!shown) return nullptr;
    if (isClip(state.id)) animal.body->addclipeff(shown);
    else animal.body->addeffect(shown, isBelow(state.id));
    return make<StateEffect>(std::move(shown));
}

StateEffect::~StateEffect() { shown_->removeSelf(); }
