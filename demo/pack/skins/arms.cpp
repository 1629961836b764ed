// Large drawings of weapons, shields and rings. Windows show them so large that an enlarged icon would look coarse.
#include "skins/Skins.h"

#include <numbers>

namespace {

constexpr float side = 200;  // of a drawing, in pixels
constexpr Point middle{side / 2, side / 2};

// The coordinates of a long thing, such as a sword: `along` its length and `aside` of it, both from the middle of the
// drawing.
struct Axis {
    float angle;
    Point operator()(float along, float aside = 0) const {
        float x = std::cos(angle), y = std::sin(angle);
        return {middle.x + along * x - aside * y, middle.y + along * y + aside * x};
    }
};
constexpr float upRight = -.785f, upLeft = -2.356f;  // angles in radians

void drawMetal(Picture& picture, const Shape& shape, float rim, Colour colour) {
    fill(picture, shape, metal(shape, rim, colour));
}
void drawJewel(Picture& picture, Point at, float radius, Colour colour) {
    drawMetal(picture, disc(at, radius + 3), 3, gold);
    fill(picture, disc(at, radius), gradient(mix(colour, rgb(0xFFFFFF), .6f), colour, at.y - radius, at.y + radius));
}
// The handle of a weapon, of leather with golden wire around it.
void drawGrip(Picture& picture, const Axis& at, float from, float to, float width) {
    drawMetal(picture, stroke({at(from), at(to)}, width), width / 2, rgb(0x6A3A22));
    for (float along = from + 5; along < to - 3; along += 7)
        fill(picture, stroke({at(along, -width / 2), at(along + 4, width / 2)}, 2), rgb(0xC08A3C));
}

// A broad sword with a glowing groove and red jewels.
void sword(Picture& picture) {
    Axis at{upRight};
    Shape blade = polygon({at(-40, -14), at(72, -11), at(100), at(72, 11), at(-40, 14)});
    Shape groove = polygon({at(-38, -4), at(64, -3), at(80), at(64, 3), at(-38, 4)});
    Shape guard = stroke({at(-26, -38), at(-39, -22), at(-42), at(-39, 22), at(-26, 38)}, 12);
    drawMetal(picture, blade, 11, rgb(0xD8E0E8));
    fill(picture, groove, gradient(rgb(0xFFB04A), rgb(0xB8140C), 40, 130));
    drawMetal(picture, guard, 6, gold);
    drawGrip(picture, at, -84, -48, 11);
    drawJewel(picture, at(-42), 7, rgb(0xD01810));
    drawJewel(picture, at(-90), 6, rgb(0xD01810));
}

// The staff of a mage, with a blue crystal between two golden claws.
void staff(Picture& picture) {
    Axis at{upRight};
    Shape pole = stroke({at(-112), at(46)}, 9);
    drawMetal(picture, pole, 4, rgb(0x5A4A78));
    for (float along : {-100.f, -30.f, 24.f}) {
        Shape band = stroke({at(along), at(along + 10)}, 13);
        drawMetal(picture, band, 4, gold);
    }
    for (float side : {-1.f, 1.f}) {
        Shape claw = stroke({at(38), at(50, 22 * side), at(74, 27 * side), at(94, 13 * side)}, 8);
        drawMetal(picture, claw, 4, gold);
    }
    // The crystal between the claws, with a lighter half and a reflection.
    fill(picture, polygon({at(48), at(72, -15), at(106), at(72, 15)}), rgb(0x2A6AE0));
    fill(picture, polygon({at(48), at(72, -15), at(106)}), rgb(0x9AD8FF));
    fill(picture, polygon({at(60), at(74, -6), at(92), at(74, 4)}), rgb(0xF0FAFF));
}

// Two crossed daggers.
void daggers(Picture& picture) {
    for (float angle : {upLeft, upRight}) {
        Axis at{angle};
        float side = angle == upRight ? 1.f : -1.f;  // mirrors the curved blade
        Shape blade = polygon({at(-34, -9 * side), at(20, -13 * side), at(58, -8 * side), at(92, 12 * side),
                               at(50, 9 * side), at(10, 7 * side), at(-34, 9 * side)});
        Shape groove = stroke({at(-30), at(18, -3 * side), at(56, 1 * side)}, 3);
        Shape guard = stroke({at(-36, -20), at(-36, 20)}, 9);
        drawMetal(picture, blade, 8, rgb(0xC8C4E8));
        fill(picture, groove, rgb(0x9038E8));
        drawMetal(picture, guard, 4, rgb(0x8A7AB0));
        drawGrip(picture, at, -72, -42, 10);
        drawJewel(picture, at(-78), 5, rgb(0x9038E8));
    }
}

// A drawn bow with an arrow.
void bow(Picture& picture) {
    Axis at{upRight};
    std::vector<Point> limbs;
    for (float part = -1; part < 1.01f; part += .1f)
        limbs.push_back(at(30 - 62 * part * part + 12 * part * part * part * part, 88 * part));
    Shape bowstring = stroke({limbs.front(), at(-52), limbs.back()}, 1.6f);
    Shape arrow = stroke({at(-56), at(78)}, 4), arrowhead = polygon({at(76, -8), at(100), at(76, 8)});
    fill(picture, bowstring, rgb(0xE8F0E0));
    drawMetal(picture, arrow, 2, rgb(0xB89060));
    drawMetal(picture, arrowhead, 4, rgb(0xD8E0E8));
    for (float along : {-60.f, -52.f, -44.f}) {
        Shape feather = stroke({at(along - 8, -8), at(along), at(along - 8, 8)}, 3);
        fill(picture, feather, rgb(0x6AE070));
    }
    Shape grip = stroke({at(29, -20), at(31), at(29, 20)}, 15);
    drawMetal(picture, stroke(limbs, 11), 5, rgb(0x5A8A4A));
    drawMetal(picture, grip, 6, gold);
    drawJewel(picture, at(31), 6, rgb(0x30C848));
}

// A blue shield with a golden star and a jewel.
void shield(Picture& picture) {
    Shape outer = polygon({{28, 30},
                           {66, 34},
                           {100, 14},
                           {134, 34},
                           {172, 30},
                           {168, 108},
                           {144, 156},
                           {100, 192},
                           {56, 156},
                           {32, 108}});
    Shape field = grown(outer, -13), emblem = star({100, 96}, 44, 4, .3f);
    drawMetal(picture, outer, 14, rgb(0xC8D4E0));
    fill(picture, field, gradient(rgb(0x3A78D0), rgb(0x12285A), 30, 180));
    fill(picture, outline(field, 3), gold);
    drawMetal(picture, emblem, 14, gold);
    drawJewel(picture, {100, 96}, 9, rgb(0x4AC8FF));
}

// A ring with a cut stone on top, seen from slightly above.
Picture ring(Colour body, Colour stone) {
    Picture picture(static_cast<int>(side), static_cast<int>(side));
    std::vector<Point> hoop;
    for (int i = 0; i <= 48; ++i) {
        float angle = static_cast<float>(i) / 24 * std::numbers::pi_v<float>;
        hoop.push_back({100 + 62 * std::sin(angle), 120 - 54 * std::cos(angle)});
    }
    Shape setting = polygon({{66, 62}, {134, 62}, {122, 84}, {78, 84}});
    drawMetal(picture, stroke(hoop, 22), 11, body);
    drawMetal(picture, setting, 8, body);
    Shape gem = polygon({{100, 14}, {130, 30}, {134, 54}, {100, 76}, {66, 54}, {70, 30}});
    Shape topFacet = polygon({{100, 24}, {118, 34}, {100, 46}, {82, 34}});
    Shape rightFacet = polygon({{100, 46}, {118, 34}, {122, 52}, {100, 66}});
    drawMetal(picture, grown(gem, 5), 5, gold);
    fill(picture, gem, gradient(mix(stone, rgb(0xFFFFFF), .35f), mix(stone, black, .45f), 14, 76));
    fill(picture, topFacet, mix(stone, rgb(0xFFFFFF), .7f));
    fill(picture, rightFacet, mix(stone, rgb(0xFFFFFF), .15f));
    return withRim(picture, 2);
}

}  // namespace

Picture largeRing(Colour body, Colour stone, int size) { return scaled(ring(body, stone), size, size); }

Picture largeArm(Arm arm, int size) {
    Picture picture(static_cast<int>(side), static_cast<int>(side));
    void (*const drawings[])(Picture&) = {sword, staff, daggers, bow, shield};  // by Arm
    drawings[static_cast<size_t>(arm)](picture);
    return scaled(withRim(picture, 2), size, size);
}
