#pragma once
#include "engine/core/MaterialBase.h"

#include <memory>
#include <vector>

class Value;

// Draws particles with the GPU program that their definition names. The program computes the place, size and colour of
// each particle. It can read the vertex streams of the mesh, the texture `tex0`, and these uniforms:
//
//     uniform mat4 projection, modelView;
//     uniform vec4 vc[n];  // numbers of the definition for the vertex shader; vc[0].x can be the time in milliseconds
//     uniform vec4 fc[n];  // numbers of the definition for the fragment shader
class ParticleMaterial3 : public MaterialBase {
public:
    explicit ParticleMaterial3(const Value& definition);

    void draw(Nodes nodes) override;

private:
    std::shared_ptr<ProgramSet> program_;
    std::vector<float> vertexConstants_, fragmentConstants_;  // the numbers for `vc` and `fc`
    bool takesTime_ = true;                                   // whether vc[0].x is the time
};
