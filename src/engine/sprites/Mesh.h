#pragma once
#include "engine/core/Node3D.h"

class Drawable3D;

// A mesh of one's own. Its `uv` are its colours: red and green.
class Mesh : public Node3D {
public:
    explicit Mesh(std::shared_ptr<Drawable3D> drawable);

    std::shared_ptr<Drawable3D> drawable;
};
