#pragma once
#include "engine/core/Matrix3D.h"

#include <memory>
#include <vector>

class ParticleNode;
class Value;

// Moves particles away from their effect: it writes a place for each vertex, in the frame that the effect lies in.
class ParticlePosModifier {
public:
    // As the definition of the particles says; null when it says nothing.
    static std::unique_ptr<ParticlePosModifier> create(const Value& followdata);

    virtual ~ParticlePosModifier() = default;
    // Before each drawing.
    virtual void update(const ParticleNode& node, std::vector<float>& places) = 0;
};
