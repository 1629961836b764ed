#pragma once
#include "base/value.h"
#include "engine/core/Matrix3D.h"

#include <memory>
#include <vector>

class Drawable3D;
struct VertexBufferSet;

// What particles are copies of, or where each of them goes, as their definition has it.
struct ParticleShape {
    // Null when the definition names no shape that can be drawn.
    static std::shared_ptr<Drawable3D> create(const Value& shape);
    // A direction for each particle, which has `step` vertices.
    static std::shared_ptr<VertexBufferSet> createDirections(const Value& shape, int vertices, int step);
    // Scales, turns and moves places as the definition says.
    static void transform(std::vector<float>& places, const Value& shape, double scale = 1);

    static Vector3D toVector(const Value& numbers);
};
