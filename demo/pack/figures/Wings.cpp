#include "figures/Wings.h"

#include "art/draw.h"

#include <numbers>

namespace {

constexpr float behind = 4, apart = 3;  // where they grow, in pixels of Flare
constexpr float degree = std::numbers::pi_v<float> / 180;

// A wing lies in a plane: x goes out from the shoulder, y up. It turns around the shoulder as it beats, and is swept
// back.
struct View {
    int direction;
    Wings::Beat beat;
    float scale, size, shoulders;

    Point at(Point flat, float side) const {
        float turn = beat.lift * 26 * degree, c = std::cos(turn), s = std::sin(turn);
        float out = (flat.x * c - flat.y * s) * size, up = (flat.x * s + flat.y * c) * size;
        float right = side * (apart + out * .92f), ahead = beat.lean - behind - out * .42f;
        float height = (shoulders + up) * (1 - beat.drop * .75f);
        float facing = static_cast<float>(direction - 1) * 45 * degree;
        float x = right * std::cos(facing) + ahead * std::sin(facing);
        float away = right * std::sin(facing) - ahead * std::cos(facing);
        return {x * scale, (away * .5f - height) * scale};
    }
};

struct Canvas {
    Picture picture;
    Point foot;

    // Only the part that the shape covers is worked on.
    void draw(std::vector<Point> corners, const Paint& paint) {
        float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
        for (Point& corner : corners) {
            corner = {corner.x + foot.x, corner.y + foot.y};
            left = std::min(left, corner.x);
            right = std::max(right, corner.x);
            top = std::min(top, corner.y);
            bottom = std::max(bottom, corner.y);
        }
        int x = static_cast<int>(left) - 2, y = static_cast<int>(top) - 2;
        Picture part(static_cast<int>(right) - x + 3, static_cast<int>(bottom) - y + 3);
        for (Point& corner : corners) corner = {corner.x - static_cast<float>(x), corner.y - static_cast<float>(y)};
        picture.lay(fill(part, polygon(corners), paint), x, y);
    }
};

struct Feather {
    Point root;
    float angle, length, width;  // degrees from outwards, up
    float shade;                 // from 0, the root's colour, to 1
};

// The long ones of the hand, the shorter ones of the arm, and a row that covers where they begin.
std::vector<Feather> feathers() {
    std::vector<Feather> all;
    auto row = [&](Point from, Point to, int count, float first, float last, float longest, float shortest, float width,
                   float shade) {
        for (int i = 0; i < count; ++i) {
            float t = static_cast<float>(i) / static_cast<float>(count - 1);
            all.push_back({{std::lerp(from.x, to.x, t), std::lerp(from.y, to.y, t)},
                           std::lerp(first, last, t),
                           std::lerp(longest, shortest, t * t),
                           width,
                           shade});
        }
    };
    row({4, 2}, {11, 8}, 6, -86, -72, 17, 21, 5.2f, .45f);
    row({11, 8}, {20, 13}, 9, -70, 32, 23, 29, 5, 1);
    row({3, 3}, {12, 10}, 6, -80, -62, 10, 12, 4.6f, .2f);
    row({12, 10}, {20, 14}, 6, -58, 20, 12, 14, 4.4f, .35f);
    return all;
}

void drawFeather(Canvas& canvas, const View& view, const Feather& feather, float side, const Wings& wings) {
    float c = std::cos(feather.angle * degree), s = std::sin(feather.angle * degree);
    auto place = [&](float along, float across) {
        return view.at({feather.root.x + along * feather.length * c - across * feather.width * s,
                        feather.root.y + along * feather.length * s + across * feather.width * c},
                       side);
    };
    Colour colour = mix(wings.root, wings.tip, feather.shade), dark = mix(colour, rgb(0x08060A), .45f);
    Point root = place(0, 0), tip = place(1, 0);
    float length = std::max(std::hypot(tip.x - root.x, tip.y - root.y), 1.f);
    canvas.draw({place(0, -.2f), place(.35f, -.5f), place(.8f, -.46f), place(.97f, -.16f), place(1, .1f),
                 place(.85f, .42f), place(.4f, .5f), place(0, .2f)},
                [=, foot = canvas.foot](Point, float depth) {
                    float edge = std::clamp(depth / (view.scale * .8f), 0.f, 1.f);
                    return mix(dark, mix(colour, rgb(0xFFFFFF), .16f), edge);
                });
    canvas.draw({place(.05f, -.05f), place(.9f, -.03f), place(.9f, .03f), place(.05f, .05f)},
                wings.rim * std::min(.5f, length / 60));
}

// Fingers from the wrist, with skin between them.
void drawSkin(Canvas& canvas, const View& view, float side, const Wings& wings) {
    constexpr Point wrist{19, 15};
    constexpr Point tips[] = {{46, 20}, {45, 2}, {36, -13}, {22, -19}, {5, -14}};
    auto at = [&](Point flat) { return view.at(flat, side); };
    for (size_t i = 0; i + 1 < std::size(tips); ++i) {
        Point a = tips[i], b = tips[i + 1];
        Point dent{(a.x + b.x) / 2 * .8f + wrist.x * .2f, (a.y + b.y) / 2 * .8f + wrist.y * .2f};
        Colour colour = mix(wings.tip, wings.root, static_cast<float>(i) / 5);
        canvas.draw({at(wrist), at(a), at(dent), at(b)}, [=](Point, float depth) {
            return mix(mix(colour, rgb(0x08060A), .5f), colour, std::clamp(depth / (view.scale * 3), 0.f, 1.f));
        });
    }
    canvas.draw({at(wrist), at(tips[4]), at({2, 0})}, wings.root);
    auto bone = [&](Point from, Point to, float width) {
        float x = to.x - from.x, y = to.y - from.y, length = std::hypot(x, y);
        Point across{-y / length * width, x / length * width};
        canvas.draw({at({from.x + across.x, from.y + across.y}), at(to), at({from.x - across.x, from.y - across.y})},
                    wings.rim);
    };
    for (Point tip : tips) bone(wrist, tip, 1.1f);
    bone({1, 0}, {20, 16}, 2);
}

// It lies in the shadow of the nearer one.
void darken(Picture& farther) {
    for (Colour& pixel : farther.pixels) pixel = mix(pixel, rgb(0, pixel[3]), .28f);
}

}  // namespace

Sprite Wings::draw(int direction, Beat beat, double scale) const {
    auto reach = static_cast<int>(70 * scale * size), height = static_cast<int>(95 * scale);
    Canvas canvas{Picture(reach * 2, height + reach / 2), {static_cast<float>(reach), static_cast<float>(height)}};
    View view{direction, beat, static_cast<float>(scale), size, shoulders};
    static const std::vector<Feather> all = feathers();
    // The farther one first: the left one of who goes to the right.
    for (float side : {-1.f, 1.f}) {
        if (side > 0 && direction > 1 && direction < 5) darken(canvas.picture);
        if (isSkin) drawSkin(canvas, view, side, *this);
        else
            for (const Feather& feather : all) drawFeather(canvas, view, feather, side, *this);
    }
    Box shown = canvas.picture.content();  // hundreds of them are kept at a time
    return {canvas.picture.cut(shown), reach - shown.x, height - shown.y};
}
