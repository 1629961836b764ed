#pragma once
#include "engine/core/MaterialBase.h"

#include <memory>
#include <vector>

class Value;

// Draws particles with the program that their definition names. Place, size, colour and picture of each particle are
// the program's work. Beside the streams of the mesh and the texture `tex0` it may ask for:
//
//     uniform mat4 projection, modelView;
//     uniform vec4 vc[n];  // numbers of the definition; the first becomes the time in milliseconds, if it takes that
//     uniform vec4 fc[n];  // the same for the fragment program, without the time
class ParticleMaterial3 : public MaterialBase {
public:
    explicit ParticleMaterial3(const Value& definition);

    void draw(Nodes nodes) override;

private:
    std::shared_ptr<ProgramSet> program_;
    std::vector<float> vertex_, fragment_;
    bool takesTime_ = true;
};
