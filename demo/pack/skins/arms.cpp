// Weapons and shields as large as windows show them; their icons are too small for that.
#include "skins/Skins.h"

#include <numbers>

namespace {

constexpr float full = 200;
constexpr Point middle{full / 2, full / 2};

// Places on something long: so far along it from its middle, and so far to its side.
struct Axis {
    float angle;
    Point operator()(float along, float aside = 0) const {
        float x = std::cos(angle), y = std::sin(angle);
        return {middle.x + along * x - aside * y, middle.y + along * y + aside * x};
    }
};
constexpr float upRight = -.785f, upLeft = -2.356f;

void forge(Picture& picture, const Shape& shape, float rim, Colour colour) {
    fill(picture, shape, metal(shape, rim, colour));
}
void jewel(Picture& picture, Point at, float radius, Colour colour) {
    forge(picture, disc(at, radius + 3), 3, gold);
    fill(picture, disc(at, radius), vertical(mix(colour, rgb(0xFFFFFF), .6f), colour, at.y - radius, at.y + radius));
}
void grip(Picture& picture, const Axis& at, float from, float to, float width) {
    forge(picture, stroke({at(from), at(to)}, width), width / 2, rgb(0x6A3A22));
    for (float along = from + 5; along < to - 3; along += 7)
        fill(picture, stroke({at(along, -width / 2), at(along + 4, width / 2)}, 2), rgb(0xC08A3C));
}

void sword(Picture& picture) {
    Axis at{upRight};
    forge(picture, polygon({at(-40, -14), at(72, -11), at(100), at(72, 11), at(-40, 14)}), 11, rgb(0xD8E0E8));
    fill(picture, polygon({at(-38, -4), at(64, -3), at(80), at(64, 3), at(-38, 4)}),
         vertical(rgb(0xFFB04A), rgb(0xB8140C), 40, 130));
    forge(picture, stroke({at(-26, -38), at(-39, -22), at(-42), at(-39, 22), at(-26, 38)}, 12), 6, gold);
    grip(picture, at, -84, -48, 11);
    jewel(picture, at(-42), 7, rgb(0xD01810));
    jewel(picture, at(-90), 6, rgb(0xD01810));
}

void staff(Picture& picture) {
    Axis at{upRight};
    forge(picture, stroke({at(-112), at(46)}, 9), 4, rgb(0x5A4A78));
    for (float along : {-100.f, -30.f, 24.f}) forge(picture, stroke({at(along), at(along + 10)}, 13), 4, gold);
    for (float side : {-1.f, 1.f})
        forge(picture, stroke({at(38), at(50, 22 * side), at(74, 27 * side), at(94, 13 * side)}, 8), 4, gold);
    fill(picture, polygon({at(48), at(72, -15), at(106), at(72, 15)}), rgb(0x2A6AE0));
    fill(picture, polygon({at(48), at(72, -15), at(106)}), rgb(0x9AD8FF));
    fill(picture, polygon({at(60), at(74, -6), at(92), at(74, 4)}), rgb(0xF0FAFF));
}

void daggers(Picture& picture) {
    for (float angle : {upLeft, upRight}) {
        Axis at{angle};
        float side = angle == upRight ? 1.f : -1.f;
        Shape blade = polygon({at(-34, -9 * side), at(20, -13 * side), at(58, -8 * side), at(92, 12 * side),
                               at(50, 9 * side), at(10, 7 * side), at(-34, 9 * side)});
        forge(picture, blade, 8, rgb(0xC8C4E8));
        fill(picture, stroke({at(-30), at(18, -3 * side), at(56, 1 * side)}, 3), rgb(0x9038E8));
        forge(picture, stroke({at(-36, -20), at(-36, 20)}, 9), 4, rgb(0x8A7AB0));
        grip(picture, at, -72, -42, 10);
        jewel(picture, at(-78), 5, rgb(0x9038E8));
    }
}

void bow(Picture& picture) {
    Axis at{upRight};
    std::vector<Point> limbs;
    for (float part = -1; part < 1.01f; part += .1f)
        limbs.push_back(at(30 - 62 * part * part + 12 * part * part * part * part, 88 * part));
    fill(picture, stroke({limbs.front(), at(-52), limbs.back()}, 1.6f), rgb(0xE8F0E0));
    forge(picture, stroke({at(-56), at(78)}, 4), 2, rgb(0xB89060));
    forge(picture, polygon({at(76, -8), at(100), at(76, 8)}), 4, rgb(0xD8E0E8));
    for (float along : {-60.f, -52.f, -44.f})
        fill(picture, stroke({at(along - 8, -8), at(along), at(along - 8, 8)}, 3), rgb(0x6AE070));
    forge(picture, stroke(limbs, 11), 5, rgb(0x5A8A4A));
    forge(picture, stroke({at(29, -20), at(31), at(29, 20)}, 15), 6, gold);
    jewel(picture, at(31), 6, rgb(0x30C848));
}

void shield(Picture& picture) {
    Shape whole = polygon({{28, 30},
                           {66, 34},
                           {100, 14},
                           {134, 34},
                           {172, 30},
                           {168, 108},
                           {144, 156},
                           {100, 192},
                           {56, 156},
                           {32, 108}});
    forge(picture, whole, 14, rgb(0xC8D4E0));
    Shape field = grown(whole, -13);
    fill(picture, field, vertical(rgb(0x3A78D0), rgb(0x12285A), 30, 180));
    fill(picture, outline(field, 3), gold);
    Shape light = star({100, 96}, 44, 4, .3f);
    forge(picture, light, 14, gold);
    jewel(picture, {100, 96}, 9, rgb(0x4AC8FF));
}

// Seen from a little above, so that one looks through it.
Picture ring(Colour body, Colour stone) {
    Picture picture(static_cast<int>(full), static_cast<int>(full));
    std::vector<Point> hoop;
    for (int i = 0; i <= 48; ++i) {
        float turn = static_cast<float>(i) / 24 * std::numbers::pi_v<float>;
        hoop.push_back({100 + 62 * std::sin(turn), 120 - 54 * std::cos(turn)});
    }
    forge(picture, stroke(hoop, 22), 11, body);
    forge(picture, polygon({{66, 62}, {134, 62}, {122, 84}, {78, 84}}), 8, body);
    Shape gem = polygon({{100, 14}, {130, 30}, {134, 54}, {100, 76}, {66, 54}, {70, 30}});
    forge(picture, grown(gem, 5), 5, gold);
    fill(picture, gem, vertical(mix(stone, rgb(0xFFFFFF), .35f), mix(stone, black, .45f), 14, 76));
    fill(picture, polygon({{100, 24}, {118, 34}, {100, 46}, {82, 34}}), mix(stone, rgb(0xFFFFFF), .7f));
    fill(picture, polygon({{100, 46}, {118, 34}, {122, 52}, {100, 66}}), mix(stone, rgb(0xFFFFFF), .15f));
    return rimmed(picture, 2);
}

}  // namespace

Picture largeRing(Colour body, Colour stone, int size) { return scaled(ring(body, stone), size, size); }

Picture largeArm(Arm arm, int size) {
    Picture picture(static_cast<int>(full), static_cast<int>(full));
    void (*const draw[])(Picture&) = {sword, staff, daggers, bow, shield};
    draw[static_cast<size_t>(arm)](picture);
    return scaled(rimmed(picture, 2), size, size);
}
