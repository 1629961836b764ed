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

// Shows the particles when their delay has passed, and then moves them. Returns false when they have ended.
bool ParticleNode::updata(double milliseconds) {
    double passed = milliseconds - sTimer_;
    bool hasBegun = visible();
    if (!hasBegun) {
        if (passed > particle->delay) begin(milliseconds);
        return true;
    }
    const Vector3D &velocity = particle->posVelocity, &turn = particle->rotVelocity;
    // Zeros aren't added, because any change makes the node compute its matrix again.
    bool moves = velocity[0] != 0 || velocity[1] != 0 || velocity[2] != 0;
    bool turns = turn[0] != 0 || turn[1] != 0 || turn[2] != 0;
    if (moves) addPosition(velocity[0], velocity[1], velocity[2]);
    if (turns) addRotation(turn[0], turn[1], turn[2]);
    bool neverEnds = liftTime == 0;
    return neverEnds || passed <= liftTime;
}

void ParticleNode::begin(double milliseconds) {
    if (auto& position = particle->startPos) setPosition((*position)[0], (*position)[1], (*position)[2]);
    if (auto& rotation = particle->startRotation) setRotation((*rotation)[0], (*rotation)[1], (*rotation)[2]);
    sTimer_ = milliseconds;
    startTime = milliseconds - particle->lifeTimeMax * particle->randomStartTime * chance();
    visible(true);
}

// A modifier computes the places in the coordinates of the effect's parent, so that the particles stay behind when the
// effect moves on.
const Matrix3D& ParticleNode::toWorld() const {
    return particlePosModifier_ ? parent()->parent()->worldMatrix() : worldMatrix();
}

// Returns the mesh that this node draws. Nodes without a modifier share the mesh of their particle. A node with a
// modifier has a mesh of its own, with the vertex streams of the particle's mesh and one more, `posAdder`, into which
// the modifier writes the places.
std::shared_ptr<Drawable3D> ParticleNode::drawable() {
    std::shared_ptr<Drawable3D> shared = particle->drawable();
    if (!shared || !particlePosModifier_) return shared;
    bool isUpToDate = ownMesh_ && ownMesh_->xyz == shared->xyz;
    if (!isUpToDate) {
        ownMesh_ = std::make_shared<Drawable3D>();
        ownMesh_->indexBufferSet = shared->indexBufferSet;
        ownMesh_->xyz = shared->xyz;
        ownMesh_->uv = shared->uv;
        ownMesh_->color = shared->color;
        ownMesh_->random = shared->random;
        ownMesh_->velocityShape = shared->velocityShape;
        ownMesh_->posAdder = std::make_shared<VertexBufferSet>(3, std::vector<float>(shared->xyz->data.size()));
    }
    particlePosModifier_->update(*this, ownMesh_->posAdder->data);
    ownMesh_->posAdder->needUpload = true;
    return ownMesh_;
}
