/*
 * Turns the shader part of a particle definition into a GPU program and two lists of numbers, and
 * draws a node's particles with them. The program is looked up only in the constructor, so the
 * effect pack has to be set before. Each draw computes the node's time, returns without drawing if
 * something is missing, and otherwise passes matrices and numbers to the program.
 */
#include "engine/effects/ParticleMaterial3.h"

#include "base/clock.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Drawable3D.h"
#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/TextureSet.h"
#include "engine/effects/EffectUtil.h"
#include "engine/effects/ParticleNode.h"

namespace {

constexpr int constantCount = 32;  // of four numbers each; numbers that the definition lacks are 0
// The time that is passed to the GPU program begins again at 0 after so many milliseconds, which are about 17 minutes.
// It is a float, and the larger a float is, the less exact it is.
constexpr double timePeriod = 1048575;

// Numbers beyond 128 are cut off, because draw() always passes 32 vectors of four.
std::vector<float> constants(const Value& numbers) {
    std::vector<float> all;
    for (const Value& number : numbers.items()) all.push_back(static_cast<float>(number.d()));
    all.resize(4 * constantCount);
    return all;
}

Culling cullingOf(std::string_view name) {
    if (name == "front") return Culling::Front;
    return name == "back" ? Culling::Back : Culling::None;
}

}  // namespace

ParticleMaterial3::ParticleMaterial3(const Value& definition) {
    const Value &base = definition["basedata"], &shader = definition["shader"];
    program_ = EffectUtil::getProgram(shader[0].s());
    takesTime_ = EffectUtil::takesTime(shader[0].s());
    vertexConstants_ = constants(shader[1]);
    fragmentConstants_ = constants(shader[2]);
    std::string blend = base.s("blend");
    setBlendModel(blend == "layer" ? "layer2" : blend);
    culling = cullingOf(base.s("culling"));
    depthMask = base.b("depthMask");
}

void ParticleMaterial3::draw(Nodes nodes) {
    auto& node = static_cast<ParticleNode&>(*nodes[0]);
    const Particle& particle = *node.particle;
    // fmod keeps the sign and floor rounds down, so -0.5 becomes -1 and counts as not begun.
    double elapsed = std::floor(std::fmod(CacheTimer::time - node.startTime, timePeriod));
    bool hasBegun = elapsed >= 0;
    // With `loop` 2 and `lifeTimeMin` 500, the last drawn value is 1000.
    bool hasEnded = particle.loop > 0 && elapsed > particle.loop * particle.lifeTimeMin;
    if (!hasBegun || hasEnded) return;
    if (!program_) return;
    bool hasTexture = particle.diffuseTex && particle.diffuseTex->update();
    if (!hasTexture) return;
    // Comes after the other checks, because it may build the mesh and moves the particles of a
    // modifier.
    std::shared_ptr<Drawable3D> drawable = node.drawable();
    if (!drawable || !begin(*program_)) return;
    const Camera3D& camera = *Instance3D::current->camera;
    // Set for each draw, because nodes with different start times share this material.
    if (takesTime_) vertexConstants_[0] = static_cast<float>(elapsed);
    particle.diffuseTex->bind(0);
    program_->set("projection", camera.perspectiveProjection);
    program_->set("modelView", camera.invert * node.toWorld());
    program_->set("vc", vertexConstants_.data(), constantCount);
    program_->set("fc", fragmentConstants_.data(), constantCount);
    drawable->draw();
}
