#include "engine/core/MaterialBase.h"

#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"

namespace {

struct BlendModel {
    std::string_view name;
    Blending blending;
};
// The first two factors of each mode are for the colours, the last two for alpha. The latter keep the alpha of a render
// target right: it tells how much the target covers of what it is drawn over.
constexpr BlendModel models[] = {
    {"normal", {Factor::One, Factor::Zero, Factor::One, Factor::Zero}},
    {"layer", {Factor::SourceAlpha, Factor::OneMinusSourceAlpha, Factor::One, Factor::OneMinusSourceAlpha}},
    {"layer2", {Factor::One, Factor::OneMinusSourceAlpha, Factor::One, Factor::OneMinusSourceAlpha}},
    {"multiply", {Factor::Zero, Factor::SourceColor, Factor::Zero, Factor::One}},
    {"add", {Factor::SourceAlpha, Factor::One, Factor::Zero, Factor::One}},
    {"alpha", {Factor::Zero, Factor::SourceAlpha, Factor::Zero, Factor::SourceAlpha}},
};

}  // namespace

void MaterialBase::setBlendModel(std::string_view name) {
    for (const BlendModel& model : models)
        if (model.name == name) blending = model.blending;
}

bool MaterialBase::begin(ProgramSet& program) const {
    if (!program.use()) return false;
    setStates();
    return true;
}

void MaterialBase::setStates() const {
    Instance3D& engine = *Instance3D::current;
    engine.setDepthTest(depthMask, passCompareMode);
    engine.setBlending(blending);
    engine.setCulling(culling);
}
