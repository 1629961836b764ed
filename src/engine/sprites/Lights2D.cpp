#include "engine/sprites/Lights2D.h"

#include "base/lists.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Engine3D.h"
#include "engine/core/FullScreen.h"

namespace {

constexpr size_t maxLight = 21;  // the size of the array `lights` in the shader

// Covers the screen with black, which is more transparent the more light falls on a place. The uniform `camera` holds
// the width and height of the camera, the number of lights, and the darkness. Each light holds its x, its y, `pow` and
// `distance`.
constexpr const char* lightsShader = R"(
uniform vec4 camera, lights[21];
in vec2 place;
out vec4 color;
void main() {
    vec2 world = vec2(place.x + 1.0, place.y - 1.0) * camera.xy * 0.5;
    float dark = 1.0;
    for (int i = 0; i < int(camera.z); ++i) {
        vec2 far = (world - lights[i].xy) * vec2(1.0, 2.0);
        dark -= pow(clamp(1.0 - dot(far, far) / (lights[i].w * lights[i].w), 0.0, 1.0), lights[i].z);
    }
    color = vec4(0.0, 0.0, 0.0, clamp(dark, 0.0, 1.0) * camera.w);
})";

struct LightMaterial : FullScreen {
    LightMaterial() : FullScreen(lightsShader) {}
    void draw(Nodes nodes) override {
        auto& overlay = static_cast<Lights2D&>(*nodes[0]);
        if (Engine3D::isSoftware || overlay.lights().empty() || !begin()) return;
        std::vector<Vector3D> lights;  // four numbers for each, as the shader expects them
        for (const auto& light : overlay.lights()) {
            const Matrix3D& world = light->worldMatrix();
            float x = world[12], y = world[13];
            lights.push_back(Vector3D{x, y, float(light->pow), float(light->distance)});
        }
        lights.resize(std::min(lights.size(), maxLight));
        const Camera3D& camera = *Instance3D::current->camera;
        program_.set("camera", Vector3D{float(camera.width()), float(camera.height()), float(lights.size()),
                                        float(overlay.darkness)});
        program_.set("lights", reinterpret_cast<const float*>(lights.data()), int(lights.size()));
        cover();
    }
};

}  // namespace

Lights2D::Lights2D() {
    static LightMaterial shared;
    material = &shared;
}

void Lights2D::addLight(std::shared_ptr<Light2D> light) {
    if (light->parent() || !parent()) return;
    parent()->add(light);
    lights_.push_back(std::move(light));
}

void Lights2D::removeLight(Light2D& light) {
    light.removeSelf();
    drop(lights_, [&](const auto& other) { return other.get() == &light; });
}
