#include "engine/sprites/LowHPEffect.h"

#include "base/clock.h"
#include "engine/core/FullScreen.h"

namespace {

constexpr const char* lowHPShader = R"(
uniform vec4 pulse;
in vec2 place;
out vec4 color;
void main() {
    color = vec4(1.0, 0.0, 0.0, clamp((length(place) - 0.8) * pulse.x, 0.0, 1.0));
})";

struct LowHPMaterial : FullScreen {
    LowHPMaterial() : FullScreen(lowHPShader) {}
    void draw(Nodes) override {
        if (!begin()) return;
        program_.set("pulse", Vector3D{float((std::sin(CacheTimer::time / 400) + 1) / 2 * 1.5)});
        cover();
    }
};

}  // namespace

LowHPEffect::LowHPEffect() {
    static LowHPMaterial shared;
    material = &shared;
    visible(false);
}
