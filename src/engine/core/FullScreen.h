#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/core/MeshUtils.h"
#include "engine/core/ProgramSet.h"

// Covers the whole screen. Its fragment program gets `in vec2 place;`, which goes from -1 to 1, y upwards.
class FullScreen : public MaterialBase {
protected:
    explicit FullScreen(std::string fragment);
    // Between them come the uniforms.
    bool begin() { return MaterialBase::begin(program_); }
    void cover() { plane_->draw(); }

    ProgramSet program_;

private:
    const MeshUtils::Mesh plane_ = MeshUtils::createPlane(1, 1);
};
