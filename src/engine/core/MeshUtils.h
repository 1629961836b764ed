#pragma once
#include "engine/core/Drawable3D.h"

// Makes meshes.
struct MeshUtils {
    // From -width to width and from -height to height, with the first row of a texture at the top.
    static std::shared_ptr<Drawable3D> createPlane(float width, float height);
};
