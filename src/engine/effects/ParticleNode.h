#pragma once
#include "engine/core/Node3D.h"
#include "engine/effects/Particle.h"
#include "engine/effects/ParticlePosModifier.h"

// Shows one kind of particles in an effect. It is hidden until the delay of the particles has passed.
class ParticleNode : public Node3D {
public:
    explicit ParticleNode(std::shared_ptr<Particle> particle);

    // Has to be called once a frame. Returns false when the particles have ended.
    bool updata(double milliseconds);
    // The mesh to draw in this frame, or null if there is none.
    std::shared_ptr<Drawable3D> drawable();
    // The matrix that converts the places of the particles into places in the world.
    const Matrix3D& toWorld() const;

    const std::shared_ptr<Particle> particle;
    double startTime = 0;  // when the first particles are born
    double liftTime;       // milliseconds until the particles end, or 0 if they never do

private:
    void begin(double milliseconds);

    const std::unique_ptr<ParticlePosModifier> particlePosModifier_;  // null: the particles move with the effect
    std::shared_ptr<Drawable3D> ownMesh_;  // only with a modifier: its stream `posAdder` has the places from there
    double sTimer_;                        // when the node was made; once it is visible, when it was shown
};
