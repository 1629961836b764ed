// What the particles look like, all white: the effects colour them.
#include "art/text.h"
#include "effects/Kind.h"
#include "engine/io/ATF.h"

namespace {

constexpr int side = 64;
constexpr float middle = side / 2.f;

// Brightest in the shape and fading around it.
Picture glowing(const Shape& shape, float width, float power = 2) {
    return Picture(side, side).each([&](int x, int y, Colour) {
        float outside = std::max(0.f, shape({x + .5f, y + .5f})) / width;
        return rgb(0xFFFFFF, std::pow(std::max(0.f, 1 - outside), power));
    });
}

// A soft star that is still bright when it is only some pixels large.
Picture spark() {
    return Picture(side, side).each([](int x, int y, Colour) {
        float u = std::abs(x + .5f - middle) / middle, v = std::abs(y + .5f - middle) / middle;
        float left = 1 - std::max(u, v), thin = std::min(u, v) / left;
        return rgb(0xFFFFFF, std::min(1.f, std::exp(-9 * (u * u + v * v)) + std::exp(-25 * thin * thin) * left));
    });
}

// Of rain, or of light that flies.
Picture streak() {
    return Picture(side, side).each([](int x, int y, Colour) {
        float u = (x + .5f - middle) / middle, v = (y + .5f - middle) / middle;
        return rgb(0xFFFFFF, .55f * std::exp(-30 * u * u) * (1 - v * v));
    });
}

Picture smoke() {
    return Picture(side, side).each([](int x, int y, Colour) {
        float far = std::hypot(x + .5f - middle, y + .5f - middle) / middle;
        float cloud = .5f + noise(x / 14.f, y / 14.f, 1) * .5f + noise(x / 6.f, y / 6.f, 2) * .25f;
        return rgb(0xFFFFFF, std::clamp(cloud * (1 - far * far) * 1.4f, 0.f, 1.f));
    });
}

// A ball of fire that swells and breaks up, in 16 pictures.
Picture blast() {
    constexpr int beside = 4;
    return Picture(side * beside, side * beside).each([](int x, int y, Colour) {
        float part = float(y / side * beside + x / side) / (beside * beside - 1);
        float u = float(x % side) + .5f - middle, v = float(y % side) + .5f - middle;
        float far = std::hypot(u, v) / middle / (.45f + .5f * std::sqrt(part));
        float cloud = noise(u / 11 + 7, v / 11 + part * 3, 3) + noise(u / 5, v / 5 + part * 5, 4) * .6f;
        float thick = (1 - far * far) * (1.7f - part) + cloud * (.25f + part) - part * 1.1f;
        return rgb(0xFFFFFF, std::clamp(thick, 0.f, 1.f) * std::clamp((1 - far) * 6, 0.f, 1.f));
    });
}

// Two rings with a star between them, as on the ground where magic works.
Picture rune() {
    auto ring = [](float radius) { return outline(disc({middle, middle}, radius), 1.2f); };
    Shape stars = joined(outline(star({middle, middle}, 25, 3, .5f), 1), ring(14));
    return glowing(joined(joined(ring(30), ring(26)), stars), 2.5f, 1.5f);
}

Picture character(const char* text) {
    Picture picture(side, side);
    Lettering style{.size = 58, .paint = rgb(0xFFFFFF), .rim = 2, .rimColour = rgb(0x1A1208), .bold = .05f};
    return layCentred(picture, lettering(text, style), side / 2, side / 2);
}

Shape path(std::vector<Point> points, float width) { return stroke(std::move(points), width); }

Shape arc(float from, float to, float radius, float width) {
    std::vector<Point> points;
    for (int i = 0; i <= 12; ++i) {
        float angle = (from + (to - from) * float(i) / 12) * 6.2831853f;
        points.push_back({middle + std::cos(angle) * radius, middle + std::sin(angle) * radius});
    }
    return path(std::move(points), width);
}

}  // namespace

std::map<std::string, std::string> effectTextures() {
    const std::map<std::string, Picture> pictures = {
        {"glow", glowing(disc({middle, middle}, 2), middle - 3)},
        {"spark", spark()},
        {"ring", glowing(outline(disc({middle, middle}, 26), 2), 5)},
        {"drop", streak()},
        {"flame", glowing(path({{32, 22}, {32, 42}}, 2), 19, 1.6f)},
        {"crystal", glowing(polygon({{32, 4}, {39, 30}, {32, 60}, {25, 30}}), 2, 1)},
        {"cross", glowing(joined(path({{32, 14}, {32, 50}}, 8), path({{14, 32}, {50, 32}}, 8)), 6)},
        {"slash", glowing(arc(.55f, .95f, 26, 2), 5)},
        {"bolt", glowing(path({{33, 3}, {27, 13}, {36, 21}, {29, 33}, {37, 41}, {30, 50}, {33, 61}}, .4f), 3)},
        {"arrow", glowing(polygon({{32, 6}, {56, 36}, {40, 32}, {40, 58}, {24, 58}, {24, 32}, {8, 36}}), 4, 1)},
        {"exclamation", character("!")},
        {"question", character("?")},
        {"smoke", smoke()},
        {"blast", blast()},
        {"rune", rune()},
    };
    std::map<std::string, std::string> files;
    for (const auto& [name, picture] : pictures) files[name + ".png"] = writeATF(picture.stored());
    return files;
}
