#pragma once
#include "base/value.h"
#include "engine/core/Matrix3D.h"

#include <memory>
#include <vector>

class Drawable3D;
struct VertexBufferSet;

// Reads the shapes in the definitions of particles. A shape is either the mesh of a single particle, or it tells into
// which directions the particles fly.
struct ParticleShape {
    // The mesh of a single particle. Null if the definition names no shape that can be drawn.
    static std::shared_ptr<Drawable3D> create(const Value& shape);
    // A direction for each particle. All `step` vertices of one particle get the same direction.
    static std::shared_ptr<VertexBufferSet> createDirections(const Value& shape, int vertices, int step);
    // Scales, rotates and moves places by the numbers of the definition. `scale` is an additional factor.
    static void transform(std::vector<float>& places, const Value& shape, double scale = 1);

    static Vector3D toVector(const Value& numbers);
};
