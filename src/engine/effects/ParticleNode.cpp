#include "engine/effects/ParticleNode.h"

#include "base/clock.h"
#include "base/random.h"
#include "engine/core/Drawable3D.h"

namespace {

std::unique_ptr<ParticlePosModifier> modifierOf(const Value& definition) {
    bool moves = definition["basedata"].b("isPosAdder");
    return moves ? ParticlePosModifier::create(definition["followdata"]) : nullptr;
}

}  // namespace

ParticleNode::ParticleNode(std::shared_ptr<Particle> shown)
    : particle(std::move(shown)),
      liftTime(particle->liftTime),
      particlePosModifier_(modifierOf(particle->definition)),
      sTimer_(CacheTimer::time) {
    material = &particle->material;
    visible(false);
}

bool ParticleNode::updata(double milliseconds) {
    double passed = milliseconds - sTimer_;
    if (!visible()) {
        if (passed > particle->delay) begin(milliseconds);
        return true;
    }
    const Vector3D &way = particle->posVelocity, &turn = particle->rotVelocity;
    if (way[0] != 0 || way[1] != 0 || way[2] != 0) addPosition(way[0], way[1], way[2]);
    if (turn[0] != 0 || turn[1] != 0 || turn[2] != 0) addRotation(turn[0], turn[1], turn[2]);
    return liftTime == 0 || passed <= liftTime;
}

void ParticleNode::begin(double milliseconds) {
    if (auto& at = particle->startPos) setPosition((*at)[0], (*at)[1], (*at)[2]);
    if (auto& turned = particle->startRotation) setRotation((*turned)[0], (*turned)[1], (*turned)[2]);
    sTimer_ = milliseconds;
    startTime = milliseconds - particle->lifeTimeMax * particle->randomStartTime * chance();
    visible(true);
}

const Matrix3D& ParticleNode::frame() const {
    return particlePosModifier_ ? parent()->parent()->worldMatrix() : worldMatrix();
}

std::shared_ptr<Drawable3D> ParticleNode::drawable() {
    std::shared_ptr<Drawable3D> all = particle->drawable();
    if (!all || !particlePosModifier_) return all;
    if (!moved_ || moved_->xyz != all->xyz) {
        moved_ = std::make_shared<Drawable3D>();
        moved_->indexBufferSet = all->indexBufferSet;
        moved_->xyz = all->xyz;
        moved_->uv = all->uv;
        moved_->color = all->color;
        moved_->random = all->random;
        moved_->velocityShape = all->velocityShape;
        moved_->posAdder = std::make_shared<VertexBufferSet>(3, std::vector<float>(all->xyz->data.size()));
    }
    particlePosModifier_->update(*this, moved_->posAdder->data);
    moved_->posAdder->needUpload = true;
    return moved_;
}
