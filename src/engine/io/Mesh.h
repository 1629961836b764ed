#pragma once
#include "base/value.h"
#include "engine/core/Drawable3D.h"

// Makes a mesh from the value in an object file, in a JSON text or in the effect pack. Triangles with missing vertices
// are left out. Null if no triangle is left.
std::shared_ptr<Drawable3D> JSONModelDecoder(const Value& mesh);

// A vertex with its position, its place in the texture, and a number that the GPU program reads as `color`.
struct MeshVertex {
    float x, y, z, u, v, value;
};
// Every three corners are a triangle.
Value writeMesh(std::span<const MeshVertex> corners);
