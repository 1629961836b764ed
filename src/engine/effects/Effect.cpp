#include "engine/effects/Effect.h"

#include "base/Log.h"
#include "engine/effects/EffectUtil.h"
#include "engine/effects/ParticleNode.h"
#include "engine/io/IO.h"
#include "engine/io/Mesh.h"

namespace {

constexpr int loadIndex = 1;  // behind what the player is waiting for

Particle& shownBy(const std::shared_ptr<Node3D>& child) { return *static_cast<ParticleNode&>(*child).particle; }

}  // namespace

void Effect::addedToStage() {
    if (state_ != New) return;
    state_ = Loading;
    waiting_ = 1;  // until all are asked for
    for (const std::string& name : parnames_) {
        if (EffectUtil::getParticle(name)) continue;
        ++waiting_;
        if (!options_.fromPool) IO::current->forgetError(EffectUtil::getURL(name));
        IO::current->loadObj(EffectUtil::getURL(name), then(&Effect::definitionLoaded), loadIndex);
    }
    arrived();
}

void Effect::definitionLoaded(const std::string& key, const Value& definition) {
    for (const std::string& name : parnames_)
        if (!definition.isNull() && EffectUtil::getURL(name) == key) EffectUtil::addlizi(name, definition);
    arrived();
}

void Effect::arrived() {
    if (--waiting_ == 0) build();
}

// Without those whose definition can't be had.
void Effect::build() {
    state_ = Playing;
    for (const std::string& name : parnames_)
        if (auto particle = EffectUtil::getParticle(name, options_)) {
            auto& node = add<ParticleNode>(particle);
            if (options_.remove && node.liftTime == 0) node.liftTime = 1;
        }
    for (const auto& child : children()) {
        const Particle& particle = shownBy(child);
        if (!particle.textureKey.empty())
            IO::current->loadAtfTexture(particle.textureKey, then(&Effect::textureLoaded), loadIndex);
        if (!particle.meshKey.empty()) IO::current->loadObj(particle.meshKey, then(&Effect::modelLoaded), loadIndex);
    }
}

void Effect::textureLoaded(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
    for (const auto& child : children())
        if (texture && shownBy(child).textureKey == key) shownBy(child).setTexture(texture);
}

void Effect::modelLoaded(const std::string& key, const Value& model) {
    if (model.isNull()) return;  // without its file a particle isn't shown
    std::shared_ptr<Drawable3D> mesh = JSONModelDecoder(model);
    if (!mesh) Log::warn("Effect: no model in " + key + ", a simple shape stands in for it");
    for (const auto& child : children())
        if (shownBy(child).meshKey == key) shownBy(child).setModel(mesh);
}

void Effect::update(double milliseconds) {
    if (state_ != Playing) return;
    for (int i = numChildren() - 1; i >= 0; --i)
        if (!static_cast<ParticleNode&>(*children()[i]).updata(milliseconds)) removeChildAt(i);
    if (children().empty()) removeFromLayer();
}
