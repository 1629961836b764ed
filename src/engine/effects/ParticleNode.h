#pragma once
#include "engine/core/Node3D.h"
#include "engine/effects/Particle.h"
#include "engine/effects/ParticlePosModifier.h"

// One kind of particles in an effect. It is hidden until it begins.
class ParticleNode : public Node3D {
public:
    explicit ParticleNode(std::shared_ptr<Particle> particle);

    // Once a frame. False when it has ended.
    bool updata(double milliseconds);
    // What is to be drawn now; null when there is nothing.
    std::shared_ptr<Drawable3D> drawable();
    // The frame that its particles lie in.
    const Matrix3D& frame() const;

    const std::shared_ptr<Particle> particle;
    double startTime = 0;  // when the first lives begin
    double liftTime;       // until it ends; 0 is never

private:
    void begin(double milliseconds);

    const std::unique_ptr<ParticlePosModifier> particlePosModifier_;
    std::shared_ptr<Drawable3D> moved_;  // the particles with places of their own
    double sTimer_;                      // when it was made, then when it began
};
