// A shield and rings as large as windows show them; their icons are too small for that.
#include "skins/Skins.h"

#include <numbers>

namespace {

constexpr float full = 200;

void forge(Picture& picture, const Shape& shape, float rim, Colour colour) {
    fill(picture, shape, metal(shape, rim, colour));
}
void jewel(Picture& picture, Point at, float radius, Colour colour) {
    forge(picture, disc(at, radius + 3), 3, gold);
    fill(picture, disc(at, radius), vertical(mix(colour, rgb(0xFFFFFF), .6f), colour, at.y - radius, at.y + radius));
}
Picture shield() {
    Picture picture(static_cast<int>(full), static_cast<int>(full));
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
    return rimmed(picture, 2);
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

Picture largeShield(int size) { return scaled(shield(), size, size); }
