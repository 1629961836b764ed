#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/core/MeshUtils.h"
#include "engine/core/ProgramSet.h"

// The base class of materials that cover the whole screen. The fragment shader can read `in vec2 place;`, the place on
// the screen, which goes from -1 to 1, y upwards.
class FullScreen : public MaterialBase {
protected:
    explicit FullScreen(std::string fragment);
    // A derived class calls begin(), sets the uniforms if that returns true, and then calls cover(), which draws.
    bool begin() { return MaterialBase::begin(program_); }
    void cover() { plane_->draw(); }

    ProgramSet program_;

private:
    const MeshUtils::Mesh plane_ = MeshUtils::createPlane(1, 1);
};
