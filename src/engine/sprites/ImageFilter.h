#pragma once
#include "engine/core/Matrix3D.h"

#include <memory>
#include <string>
#include <vector>

class Image3D;

// Changes the colours of a sprite with GLSL code. The game itself uses no filters.
struct ImageFilter {
    virtual ~ImageFilter() = default;
    // GLSL statements that change the variable `c`, the colour of a pixel. They can read the vectors `consts[0]` and so
    // on.
    virtual std::string getShader() const = 0;
    virtual void update() {}  // called before each drawing; a filter can set new numbers in `consts`
    std::vector<Vector3D> consts;
    // Whether the statements read `limits`. Its x and y are the upper left corner of the shown part of the texture, its
    // z and w the lower right corner.
    bool useUVLimit = false;
};

// Applies the filters to a sprite, one after the other. An empty list removes the present filters. A sprite with
// filters takes a draw call of its own.
void setFilters(Image3D& sprite, std::vector<std::shared_ptr<ImageFilter>> filters);
