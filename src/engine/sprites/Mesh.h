#pragma once
#include "engine/core/Node3D.h"

class Drawable3D;

// Shows any mesh, without a texture. The two numbers in the mesh's stream `uv` are used as red and green.
class Mesh : public Node3D {
public:
    explicit Mesh(std::shared_ptr<Drawable3D> drawable);

    std::shared_ptr<Drawable3D> drawable;
};
