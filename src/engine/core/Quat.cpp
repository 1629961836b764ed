#include "engine/core/Quat.h"

#include "engine/core/PassTarget.h"

#include <numbers>

namespace {

// The first row of a render target is its lowest, so y isn't flipped here as it is for textures of files. The colours
// of a render target are multiplied by their alpha. They are divided by it before the matrix changes them.
constexpr const char* quatFragment = R"(
uniform sampler2D tex0;
uniform mat4 colors;
in vec2 place;
out vec4 color;
void main() {
    vec4 c = texture(tex0, place * 0.5 + 0.5);
    color = vec4(clamp((colors * vec4(c.rgb / max(c.a, 0.001), 1.0)).rgb, 0.0, 1.0) * c.a, c.a);
})";

constexpr float red = 0.299f, green = 0.587f, blue = 0.114f;  // how much each colour adds to the brightness

Matrix3D scaleAndAdd(double factor, double added) {
    auto f = static_cast<float>(factor), a = static_cast<float>(added);
    return Matrix3D{{{f, 0, 0, 0}, {0, f, 0, 0}, {0, 0, f, 0}, {a, a, a, 1}}};
}

// Rotates the colours about the axis of the greys, so that greys stay as they are. `toSame`, `toNext` and `toPrevious`
// are how much of a colour goes to itself, to the next one and to the previous one of red, green and blue.
Matrix3D turnHue(double degrees) {
    double angle = degrees * std::numbers::pi / 180, cosine = std::cos(angle), sine = std::sin(angle) / std::sqrt(3.0);
    auto share = static_cast<float>((1 - cosine) / 3);
    float toSame = share + static_cast<float>(cosine);
    float toNext = share + static_cast<float>(sine), toPrevious = share - static_cast<float>(sine);
    return Matrix3D{{{toSame, toNext, toPrevious, 0},
                     {toPrevious, toSame, toNext, 0},
                     {toNext, toPrevious, toSame, 0},
                     {0, 0, 0, 1}}};
}

// Mixes each colour with the grey of the same brightness. 0 gives only the grey, 1 only the colour.
Matrix3D saturate(double saturation) {
    auto kept = static_cast<float>(saturation);
    float r = red * (1 - kept), g = green * (1 - kept), b = blue * (1 - kept);
    return Matrix3D{{{r + kept, r, r, 0}, {g, g + kept, g, 0}, {b, b, b + kept, 0}, {0, 0, 0, 1}}};
}

}  // namespace

Quat::Quat() : FullScreen(quatFragment) { setBlendModel("layer2"); }

void Quat::draw(PassTarget& picture, const Matrix3D* colors) {
    if (!begin()) return;
    program_.set("colors", colors ? *colors : Matrix3D());
    picture.bind(0);
    cover();
}

Matrix3D Quat::getColorMatrixFilter(double brightness, double contrast, double hue, double saturation) {
    double factor = contrast / 127;
    return saturate(saturation) * turnHue(hue) * scaleAndAdd(factor, (1 - factor) / 2) *
           scaleAndAdd(1, brightness / 255);
}
