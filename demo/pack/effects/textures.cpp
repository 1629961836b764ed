// Draws the textures of the particles. They are white, because each effect gives them its own colour.
#include "art/text.h"
#include "effects/Kind.h"
#include "engine/io/ATF.h"

namespace {

constexpr int side = 64;  // of a texture, in pixels
constexpr float middle = side / 2.f;

// The position of a pixel relative to the middle of the texture. Its edges are at -1 and 1.
Point fromMiddle(int x, int y) { return {(x + .5f - middle) / middle, (y + .5f - middle) / middle}; }

// A shape with a glow around it, which fades over `width` pixels. A higher power makes it fade faster near the shape.
Picture glowing(const Shape& shape, float width, float power = 2) {
    return Picture(side, side).mapPixels([&](int x, int y, Colour) {
        float distance = std::max(0.f, shape({x + .5f, y + .5f})) / width;
        return rgb(0xFFFFFF, std::pow(std::max(0.f, 1 - distance), power));
    });
}

// A soft star with four points. Its middle is bright enough to be seen when the star is only a few pixels large.
Picture spark() {
    return Picture(side, side).mapPixels([](int x, int y, Colour) {
        Point p = fromMiddle(x, y);
        float u = std::abs(p.x), v = std::abs(p.y);
        float toEdge = 1 - std::max(u, v), besideRay = std::min(u, v) / toEdge;
        float centre = std::exp(-9 * (u * u + v * v)), rays = std::exp(-25 * besideRay * besideRay) * toEdge;
        return rgb(0xFFFFFF, std::min(1.f, centre + rays));
    });
}

// A thin vertical line, for rain and for flying light.
Picture streak() {
    return Picture(side, side).mapPixels([](int x, int y, Colour) {
        Point p = fromMiddle(x, y);
        return rgb(0xFFFFFF, .55f * std::exp(-30 * p.x * p.x) * (1 - p.y * p.y));
    });
}

Picture smoke() {
    return Picture(side, side).mapPixels([](int x, int y, Colour) {
        float distance = std::hypot(x + .5f - middle, y + .5f - middle) / middle;
        float density = .5f + noise(x / 14.f, y / 14.f, 1) * .5f + noise(x / 6.f, y / 6.f, 2) * .25f;
        return rgb(0xFFFFFF, std::clamp(density * (1 - distance * distance) * 1.4f, 0.f, 1.f));
    });
}

// A ball of fire that grows and dissolves, in 4 x 4 pictures that are shown one after the other.
Picture blast() {
    constexpr int columns = 4, lastPicture = columns * columns - 1;
    return Picture(side * columns, side * columns).mapPixels([](int x, int y, Colour) {
        float time = float(y / side * columns + x / side) / lastPicture;
        float u = float(x % side) + .5f - middle, v = float(y % side) + .5f - middle;
        float radius = .45f + .5f * std::sqrt(time);
        float distance = std::hypot(u, v) / middle / radius;
        float clouds = noise(u / 11 + 7, v / 11 + time * 3, 3) + noise(u / 5, v / 5 + time * 5, 4) * .6f;
        float density = (1 - distance * distance) * (1.7f - time) + clouds * (.25f + time) - time * 1.1f;
        return rgb(0xFFFFFF, std::clamp(density, 0.f, 1.f) * std::clamp((1 - distance) * 6, 0.f, 1.f));
    });
}

// A magic sign on the ground: a star within three rings.
Picture rune() {
    auto ring = [](float radius) { return outline(disc({middle, middle}, radius), 1.2f); };
    Shape stars = joined(outline(star({middle, middle}, 25, 3, .5f), 1), ring(14));
    return glowing(joined(joined(ring(30), ring(26)), stars), 2.5f, 1.5f);
}

Picture character(const char* text) {
    Picture picture(side, side);
    Lettering style{.size = 58, .paint = rgb(0xFFFFFF), .rim = 2, .rimColour = rgb(0x1A1208), .bold = .05f};
    return drawCentred(picture, lettering(text, style), side / 2, side / 2);
}

// An arc around the middle of the texture. `from` and `to` are parts of a full circle.
Shape arc(float from, float to, float radius, float width) {
    constexpr int sections = 12;
    std::vector<Point> points;
    for (int i = 0; i <= sections; ++i) {
        float angle = (from + (to - from) * float(i) / sections) * 6.2831853f;
        points.push_back({middle + std::cos(angle) * radius, middle + std::sin(angle) * radius});
    }
    return stroke(std::move(points), width);
}

}  // namespace

std::map<std::string, std::string> effectTextures() {
    // The names are those that the effects use.
    const std::map<std::string, Picture> pictures = {
        {"glow", glowing(disc({middle, middle}, 2), middle - 3)},
        {"spark", spark()},
        {"ring", glowing(outline(disc({middle, middle}, 26), 2), 5)},
        {"drop", streak()},
        {"flame", glowing(stroke({{32, 22}, {32, 42}}, 2), 19, 1.6f)},
        {"crystal", glowing(polygon({{32, 4}, {39, 30}, {32, 60}, {25, 30}}), 2, 1)},
        {"cross", glowing(joined(stroke({{32, 14}, {32, 50}}, 8), stroke({{14, 32}, {50, 32}}, 8)), 6)},
        {"slash", glowing(arc(.55f, .95f, 26, 2), 5)},
        {"bolt", glowing(stroke({{33, 3}, {27, 13}, {36, 21}, {29, 33}, {37, 41}, {30, 50}, {33, 61}}, .4f), 3)},
        {"arrow", glowing(polygon({{32, 6}, {56, 36}, {40, 32}, {40, 58}, {24, 58}, {24, 32}, {8, 36}}), 4, 1)},
        {"exclamation", character("!")},
        {"question", character("?")},
        {"smoke", smoke()},
        {"blast", blast()},
        {"rune", rune()},
    };
    std::map<std::string, std::string> files;
    for (const auto& [name, picture] : pictures) files[name + ".png"] = writeATF(picture.toPixels());
    return files;
}
