#include "figures/Wings.h"

#include "art/draw.h"

#include <numbers>

namespace {

constexpr float behind = 4, apart = 3;  // where the wings grow: behind the shoulders, and to both sides of the spine
constexpr float degree = std::numbers::pi_v<float> / 180;

// Projects points of a wing onto the picture. The wing itself is flat: x points outwards from the shoulder, y upwards.
// It turns around the shoulder when it beats, and its tip points backwards.
struct View {
    int direction;
    Wings::Beat beat;
    float scale, size, shoulders;

    // The place of a wing's point in the picture, relative to the feet. `side` is -1 for the left wing and 1 for the
    // right.
    Point at(Point flat, float side) const {
        constexpr float largestLift = 26;  // degrees
        float lift = beat.lift * largestLift * degree, cosLift = std::cos(lift), sinLift = std::sin(lift);
        float outwards = (flat.x * cosLift - flat.y * sinLift) * size;
        float upwards = (flat.x * sinLift + flat.y * cosLift) * size;
        // The position in space, as the figure sees it.
        float right = side * (apart + outwards * .92f), ahead = beat.lean - behind - outwards * .42f;
        float height = (shoulders + upwards) * (1 - beat.drop * .75f);
        // The position on the ground, as the player sees it.
        float facing = static_cast<float>(direction - 1) * 45 * degree;
        float x = right * std::cos(facing) + ahead * std::sin(facing);
        float depth = right * std::sin(facing) - ahead * std::cos(facing);
        return {x * scale, (depth * .5f - height) * scale};
    }
};

struct Canvas {
    Picture picture;
    Point foot;

    // Fills a polygon whose corners are relative to the feet. It is drawn on a small picture first, because fill()
    // works on every pixel.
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
        picture.draw(fill(part, polygon(corners), paint), x, y);
    }
};

struct Feather {
    Point root;
    float angle;  // in degrees: 0 points outwards, 90 up
    float length, width;
    float shade;  // 0 is the colour of the wing's root, 1 that of its tip
};

// A row of feathers between two feathers at its ends. Their places, angles and lengths change evenly from one to the
// other.
void addRow(std::vector<Feather>& feathers, const Feather& first, const Feather& last, int count) {
    for (int i = 0; i < count; ++i) {
        float share = static_cast<float>(i) / static_cast<float>(count - 1);
        feathers.push_back({{std::lerp(first.root.x, last.root.x, share), std::lerp(first.root.y, last.root.y, share)},
                            std::lerp(first.angle, last.angle, share),
                            std::lerp(first.length, last.length, share * share),
                            first.width,
                            first.shade});
    }
}

// The feathers of a wing, from the lowest to the uppermost.
std::vector<Feather> feathersOfWing() {
    std::vector<Feather> feathers;
    // The long feathers: near the body, and at the tip.
    addRow(feathers, {{4, 2}, -86, 17, 5.2f, .45f}, {{11, 8}, -72, 21}, 6);
    addRow(feathers, {{11, 8}, -70, 23, 5, 1}, {{20, 13}, 32, 29}, 9);
    // Short feathers, which cover the roots of the long ones.
    addRow(feathers, {{3, 3}, -80, 10, 4.6f, .2f}, {{12, 10}, -62, 12}, 6);
    addRow(feathers, {{12, 10}, -58, 12, 4.4f, .35f}, {{20, 14}, 20, 14}, 6);
    return feathers;
}

// Draws a feather with a dark edge, and a light line in its middle.
void drawFeather(Canvas& canvas, const View& view, const Feather& feather, float side, const Wings& wings) {
    float c = std::cos(feather.angle * degree), s = std::sin(feather.angle * degree);
    // `along` is 0 at the root of the feather and 1 at its tip, `across` is -0.5 and 0.5 at its sides.
    auto place = [&](float along, float across) {
        return view.at({feather.root.x + along * feather.length * c - across * feather.width * s,
                        feather.root.y + along * feather.length * s + across * feather.width * c},
                       side);
    };
    Colour colour = mix(wings.root, wings.tip, feather.shade), edgeColour = mix(colour, rgb(0x08060A), .45f);
    auto vane = [=, scale = view.scale](Point, float depth) {
        float share = std::clamp(depth / (scale * .8f), 0.f, 1.f);
        return mix(edgeColour, mix(colour, rgb(0xFFFFFF), .16f), share);
    };
    canvas.draw({place(0, -.2f), place(.35f, -.5f), place(.8f, -.46f), place(.97f, -.16f), place(1, .1f),
                 place(.85f, .42f), place(.4f, .5f), place(0, .2f)},
                vane);
    // The line in the middle of the feather. It is fainter when the feather points towards the player.
    Point root = place(0, 0), tip = place(1, 0);
    float visibleLength = std::max(std::hypot(tip.x - root.x, tip.y - root.y), 1.f);
    canvas.draw({place(.05f, -.05f), place(.9f, -.03f), place(.9f, .03f), place(.05f, .05f)},
                wings.rim * std::min(.5f, visibleLength / 60));
}

// A thin triangle from the joint `from` to the point `to`.
void drawBone(Canvas& canvas, const View& view, float side, Point from, Point to, float width, Colour colour) {
    float x = to.x - from.x, y = to.y - from.y, length = std::hypot(x, y);
    Point across{-y / length * width, x / length * width};
    canvas.draw({view.at({from.x + across.x, from.y + across.y}, side), view.at(to, side),
                 view.at({from.x - across.x, from.y - across.y}, side)},
                colour);
}

// A wing like that of a bat: five fingers that begin at the wrist, with skin between them.
void drawSkin(Canvas& canvas, const View& view, float side, const Wings& wings) {
    constexpr Point shoulder{1, 0}, wrist{19, 15};
    constexpr Point fingertips[] = {{46, 20}, {45, 2}, {36, -13}, {22, -19}, {5, -14}};
    auto at = [&](Point flat) { return view.at(flat, side); };
    for (size_t i = 0; i + 1 < std::size(fingertips); ++i) {
        Point a = fingertips[i], b = fingertips[i + 1];
        // The edge of the skin is drawn in a little between two fingertips.
        Point between{(a.x + b.x) / 2 * .8f + wrist.x * .2f, (a.y + b.y) / 2 * .8f + wrist.y * .2f};
        Colour colour = mix(wings.tip, wings.root, static_cast<float>(i) / 5);
        canvas.draw({at(wrist), at(a), at(between), at(b)}, [=](Point, float depth) {
            return mix(mix(colour, rgb(0x08060A), .5f), colour, std::clamp(depth / (view.scale * 3), 0.f, 1.f));
        });
    }
    canvas.draw({at(wrist), at(fingertips[4]), at({2, 0})}, wings.root);
    for (Point fingertip : fingertips) drawBone(canvas, view, side, wrist, fingertip, 1.1f, wings.rim);
    drawBone(canvas, view, side, shoulder, {20, 16}, 2, wings.rim);
}

void darken(Picture& picture) {
    for (Colour& pixel : picture.pixels) pixel = mix(pixel, rgb(0, pixel[3]), .28f);
}

}  // namespace

Sprite Wings::draw(int direction, Beat beat, double scale) const {
    // The picture has room for the wings on both sides of the feet and above them.
    auto reach = static_cast<int>(70 * scale * size), height = static_cast<int>(95 * scale);
    Canvas canvas{Picture(reach * 2, height + reach / 2), {static_cast<float>(reach), static_cast<float>(height)}};
    View view{direction, beat, static_cast<float>(scale), size, shoulders};
    static const std::vector<Feather> feathers = feathersOfWing();
    // The directions go from up over the right side to down, so the left wing is farther away and is drawn first.
    for (float side : {-1.f, 1.f}) {
        bool isSeenFromSide = direction > 1 && direction < 5;
        if (side > 0 && isSeenFromSide) darken(canvas.picture);  // the far wing lies in the shadow of the near one
        if (isSkin) {
            drawSkin(canvas, view, side, *this);
        } else {
            for (const Feather& feather : feathers) drawFeather(canvas, view, feather, side, *this);
        }
    }
    // Hundreds of these pictures are kept in memory, so they are cropped.
    Box visible = canvas.picture.visibleBox();
    return {canvas.picture.cropped(visible), reach - visible.x, height - visible.y};
}
