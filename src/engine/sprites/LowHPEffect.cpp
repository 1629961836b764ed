#include "engine/sprites/LowHPEffect.h"

#include "base/clock.h"
#include "engine/core/FullScreen.h"

namespace {

// The red begins at 0.8 of the way from the middle of the screen to its edge. `strength.x` says how fast it becomes
// opaque from there on.
constexpr const char* lowHPShader = R"(
uniform vec4 strength;
in vec2 place;
out vec4 color;
void main() {
    color = vec4(1.0, 0.0, 0.0, clamp((length(place) - 0.8) * strength.x, 0.0, 1.0));
})";

struct LowHPMaterial : FullScreen {
    LowHPMaterial() : FullScreen(lowHPShader) {}
    void draw(Nodes) override {
        if (!begin()) return;
        constexpr double slowness = 400, greatestStrength = 1.5;  // a pulse takes 2 * pi * 400 ms, about 2.5 seconds
        double pulse = (std::sin(CacheTimer::time / slowness) + 1) / 2;  // from 0 to 1
        program_.set("strength", Vector3D{float(pulse * greatestStrength)});
        cover();
    }
};

}  // namespace

LowHPEffect::LowHPEffect() {
    static LowHPMaterial shared;
    material = &shared;
    visible(false);
}
