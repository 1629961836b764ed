#include "engine/effects/Effect.h"

#include "base/Log.h"
#include "engine/effects/EffectUtil.h"
#include "engine/effects/ParticleNode.h"
#include "engine/io/IO.h"
#include "engine/io/Mesh.h"

namespace {

constexpr int loadIndex = 1;        // files with the index 0 are loaded first: the player is waiting for them
constexpr double shortestTime = 1;  // the smallest ParticleNode::liftTime, in milliseconds; 0 would mean "never ends"

// All children of an effect are ParticleNodes.
Particle& particleOf(const std::shared_ptr<Node3D>& child) { return *static_cast<ParticleNode&>(*child).particle; }

}  // namespace

void Effect::addedToStage() {
    if (state_ != New) return;
    state_ = Loading;
    missingDefinitions_ = 1;  // one too many, so that the effect isn't built before all definitions are requested
    for (const std::string& name : parnames_) {
        if (EffectUtil::getParticle(name)) continue;
        ++missingDefinitions_;
        if (!options_.fromPool) IO::current->forgetError(EffectUtil::getURL(name));
        IO::current->loadObj(EffectUtil::getURL(name), then(&Effect::definitionLoaded), loadIndex);
    }
    definitionArrived();
}

void Effect::definitionLoaded(const std::string& key, const Value& definition) {
    for (const std::string& name : parnames_)
        if (!definition.isNull() && EffectUtil::getURL(name) == key) EffectUtil::addlizi(name, definition);
    definitionArrived();
}

void Effect::definitionArrived() {
    --missingDefinitions_;
    if (missingDefinitions_ == 0) build();
}

// Adds a node for each kind of particles, and loads their textures and models. Particles whose definition couldn't be
// loaded are left out.
void Effect::build() {
    state_ = Playing;
    for (const std::string& name : parnames_) {
        std::shared_ptr<Particle> particle = EffectUtil::getParticle(name, options_);
        if (!particle) continue;
        auto& node = add<ParticleNode>(particle);
        bool neverEnds = node.liftTime == 0;
        if (options_.remove && neverEnds) node.liftTime = shortestTime;
    }
    for (const auto& child : children()) {
        const Particle& particle = particleOf(child);
        if (!particle.textureKey.empty())
            IO::current->loadAtfTexture(particle.textureKey, then(&Effect::textureLoaded), loadIndex);
        if (!particle.meshKey.empty()) IO::current->loadObj(particle.meshKey, then(&Effect::modelLoaded), loadIndex);
    }
}

void Effect::textureLoaded(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
    for (const auto& child : children())
        if (texture && particleOf(child).textureKey == key) particleOf(child).setTexture(texture);
}

void Effect::modelLoaded(const std::string& key, const Value& model) {
    if (model.isNull()) return;  // the file is missing, so these particles aren't shown
    std::shared_ptr<Drawable3D> mesh = JSONModelDecoder(model);
    if (!mesh) Log::warn("Effect: no model in " + key + ", a simple shape stands in for it");
    for (const auto& child : children())
        if (particleOf(child).meshKey == key) particleOf(child).setModel(mesh);
}

void Effect::update(double milliseconds) {
    if (state_ != Playing) return;
    for (int i = numChildren() - 1; i >= 0; --i) {
        bool goesOn = static_cast<ParticleNode&>(*children()[i]).updata(milliseconds);
        if (!goesOn) removeChildAt(i);
    }
    if (children().empty()) removeFromLayer();
}
