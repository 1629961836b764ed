#pragma once
#include "engine/core/Matrix3D.h"

#include <memory>
#include <vector>

class ParticleNode;
class Value;

// Gives particles places that don't move together with their effect, for example a trail behind it. It writes a place
// for each vertex, in the coordinates of the effect's parent.
class ParticlePosModifier {
public:
    // `followdata` is a part of the particles' definition. Null if it names no modifier.
    static std::unique_ptr<ParticlePosModifier> create(const Value& followdata);

    virtual ~ParticlePosModifier() = default;
    // Called before each drawing. `places` has three numbers for each vertex, and still holds the last places.
    virtual void update(const ParticleNode& node, std::vector<float>& places) = 0;
};
