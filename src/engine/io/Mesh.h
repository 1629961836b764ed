#pragma once
#include "base/value.h"
#include "engine/core/Drawable3D.h"

// The mesh of an object file, of a JSON text or of the effect pack: corners that name their positions, or ready streams
// of vertices. Triangles that name what isn't there are left out. Null when there is no triangle at all.
std::shared_ptr<Drawable3D> JSONModelDecoder(const Value& mesh);

// Triangles of three corners each. A vertex has a position, a place in the texture and a number for its program.
struct MeshVertex {
    float x, y, z, u, v, value;
};
Value writeMesh(std::span<const MeshVertex> corners);
