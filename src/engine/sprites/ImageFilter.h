#pragma once
#include "engine/core/Matrix3D.h"

#include <memory>
#include <string>
#include <vector>

class Image3D;

// Colours a sprite in a way of its own. Nothing of ours has one.
struct ImageFilter {
    virtual ~ImageFilter() = default;
    // Lines of GLSL that change the colour `c`, with the numbers of `consts`.
    virtual std::string getShader() const = 0;
    virtual void update() {}  // before each drawing: the time to renew them
    std::vector<Vector3D> consts;
    bool useUVLimit = false;  // the lines need `limits`: the part of the texture that is shown, from corner to corner
};

// These filters colour the sprite, one after the other, and none ends that. It is drawn by itself from then on.
void setFilters(Image3D& sprite, std::vector<std::shared_ptr<ImageFilter>> filters);
