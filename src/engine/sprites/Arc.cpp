#include "engine/sprites/Arc.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Instance3D.h"
#include "engine/core/MeshUtils.h"
#include "engine/core/ProgramSet.h"

#include <numbers>

namespace {

constexpr float leastMaskAlpha = 0.1f;  // pixels of a MaskArc with less alpha don't count as a part of the mask

constexpr const char* vertex = R"(
in vec3 xyz;
uniform mat4 toScreenFromNode;
uniform vec4 radii;
out vec2 place;
void main() {
    place = xyz.xy;
    gl_Position = toScreen(toScreenFromNode * vec4(xyz.xy * radii.xy, 0.0, 1.0));
})";

// Draws the sector, the rest of the ellipse and the corners. The edge of the ellipse is smoothed over one unit. Pixels
// with less alpha than radii.z are discarded, because any pixel that is drawn would count as a part of a mask.
constexpr const char* fragment = R"(
in vec2 place;
uniform vec4 radii, sector, colors[3];
out vec4 color;
void main() {
    float r = length(place);
    vec4 inside = dot(place, sector.xy) >= sector.z * r ? colors[0] : colors[1];
    color = mix(inside, colors[2], clamp((r - 1.0) * radii.x, 0.0, 1.0));
    if (color.a < radii.z) discard;
})";

// Red, green, blue and alpha from 0 to 1.
Vector3D partsOf(uint32_t color) {
    auto part = [&](int shift) { return float(color >> shift & 255) / 255; };
    return Vector3D{part(16), part(8), part(0), part(24)};
}

class ArcMaterial : public MaterialBase {
public:
    ArcMaterial() {
        setBlendModel("layer");
        drawFlat();
    }
    void draw(Nodes nodes) override { paint(static_cast<Arc&>(*nodes[0]), 0); }

protected:
    // Pixels with less alpha than `leastAlpha` aren't drawn at all.
    void paint(const Arc& arc, float leastAlpha) {
        if (!begin(program_)) return;
        constexpr double degree = std::numbers::pi / 180;
        double angle = arc.arcRotation * degree;
        // A pixel belongs to the sector if the cosine of its angle to the sector's middle is at least this.
        constexpr double noPixel = 2, allPixels = -2;  // a cosine lies between -1 and 1
        double leastCosine = std::cos(arc.arcRange * degree);
        if (arc.arcRange <= 0) leastCosine = noPixel;
        if (arc.arcRange >= 180) leastCosine = allPixels;
        const Vector3D colors[] = {partsOf(arc.color0), partsOf(arc.color1), partsOf(arc.color2)};
        program_.set("toScreenFromNode", Instance3D::current->camera->perspectiveProjectionMatirx * arc.worldMatrix());
        program_.set("radii", Vector3D{float(arc.arcWidth), float(arc.arcHeight), leastAlpha});
        program_.set("sector", Vector3D{float(std::cos(angle)), float(std::sin(angle)), float(leastCosine)});
        program_.set("colors", reinterpret_cast<const float*>(colors), 3);
        plane_->draw();
    }

private:
    ProgramSet program_{vertex, fragment, ProgramSet::Background};
    const MeshUtils::Mesh plane_ = MeshUtils::createPlane(1, 1);
};

class MaskArcMaterial : public ArcMaterial {
public:
    MaskArcMaterial() { blending = {Factor::Zero, Factor::One, Factor::Zero, Factor::One}; }
    void draw(Nodes) override {}
    void drawMask(Nodes nodes) override { paint(static_cast<Arc&>(*nodes[0]), leastMaskAlpha); }
};

template <class T> T& shared() {
    static T material;
    return material;
}

}  // namespace

Arc::Arc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2)
    : arcWidth(arcWidth), arcHeight(arcHeight), color0(color0), color1(color1), color2(color2) {
    material = &shared<ArcMaterial>();
}

MaskArc::MaskArc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2)
    : Arc(arcWidth, arcHeight, color0, color1, color2) {
    material = &shared<MaskArcMaterial>();
}
