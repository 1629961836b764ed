// Animations that aren't figures: effects of the interface, such as light around a button, and things in the world,
// such as a campfire. Each is computed frame by frame.
#include "art/draw.h"
#include "art/text.h"
#include "figures/Clip.h"
#include "figures/Figure.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr float fullTurn = 6.2831853f;  // 360 degrees in radians

struct Animation {
    const char* name;
    int frames;
    // Draws the frame for a time from 0 (the start) to 1 (the end). The client puts the middle of the picture at the
    // position of the animation.
    std::function<Picture(float time)> draw;
    const char* folder = "icon/effect";
    const char* action = "idle";
};

// Swings between 0 and 1, once over the length of the animation.
float wave(float time) { return .5f + .5f * std::sin(time * fullTurn); }

// The position of a pixel relative to the middle of a picture.
struct FromMiddle {
    float x, y;
    float distance() const { return std::hypot(x, y); }
    float angle() const { return std::atan2(y, x); }
};

// The halves of the round display of life and mana.
enum Side { Left = -1, Right = 1 };
// 1 for pixels on this side of the middle, 0 for the others.
float onSide(Side side, float x) { return std::clamp(x * static_cast<float>(side) + .5f, 0.f, 1.f); }

// The swirling liquid in one half of the globe on the main screen: red life on the left, blue mana on the right.
Picture liquid(float time, Colour colour, Side side) {
    return Picture(104, 104).mapPixels([&](int x, int y, Colour) {
        FromMiddle p{static_cast<float>(x) - 51.5f, static_cast<float>(y) - 51.5f};
        float distance = p.distance();
        float coverage = std::clamp(50.5f - distance, 0.f, 1.f) * onSide(side, p.x);
        float drift = time * fullTurn;
        float swirl = std::sin(p.x * .11f + std::sin(p.y * .09f + drift) * 1.6f) *
                      std::cos(p.y * .12f - std::cos(p.x * .07f + drift));
        float depth = std::sqrt(std::max(0.f, 1 - distance * distance / 2600));  // makes the disc look like a globe
        float brightness = .35f + .75f * depth + .18f * swirl;
        Colour lit = colour * brightness + rgb(0xFFFFFF) * (.10f * std::max(0.f, swirl - .5f));
        lit[3] = 1;
        return lit * coverage;
    });
}

// The light line on top of the liquid, which moves in waves.
Picture surface(float time, Colour colour, Side side) {
    return Picture(104, 14).mapPixels([&](int x, int y, Colour) {
        float offsetX = static_cast<float>(x) - 51.5f;
        float level =
            7 + 1.6f * std::sin(offsetX * .16f + time * fullTurn) + std::sin(offsetX * .07f - time * fullTurn);
        float distance = std::abs(static_cast<float>(y) + .5f - level);
        float fadeAtEnds = std::clamp((46 - std::abs(offsetX)) / 8, 0.f, 1.f);
        float coverage = onSide(side, offsetX) * fadeAtEnds;
        return mix(colour, rgb(0xFFFFFF), .65f) * (coverage * std::clamp(1.6f - distance * .7f, 0.f, 1.f));
    });
}

// A glowing frame, around which a brighter light with a tail runs.
Picture glow(float width, float height, float corner, Colour colour, float time) {
    constexpr float margin = 14;
    Picture picture(static_cast<int>(width + margin * 2), static_cast<int>(height + margin * 2));
    Shape frame = roundedBox(margin, margin, margin + width, margin + height, corner);
    return picture.mapPixels([&](int x, int y, Colour) {
        Point p{static_cast<float>(x) + .5f, static_cast<float>(y) + .5f};
        float distance = std::abs(frame(p));
        float angle = std::atan2(p.y - margin - height / 2, p.x - margin - width / 2) / fullTurn;
        float behindLight = std::fmod(time - angle + 2, 1.f);  // 0 at the running light, almost 1 before it
        float light = std::exp(-behindLight * 4) * std::min(1.f, behindLight * 20);
        float strength = std::exp(-distance * .45f) * (.35f + .2f * wave(time * 2) + .6f * light);
        return mix(colour, rgb(0xFFFFFF), light * .6f) * std::min(1.f, strength);
    });
}

// A magic circle on the ground around somebody's feet: two rings of light, which turn.
Picture ring(float time, Colour colour, float radius) {
    int width = static_cast<int>(radius * 2.4f), height = width / 2;
    return Picture(width, height).mapPixels([&](int x, int y, Colour) {
        // Seen from above at an angle, the ring is half as high as wide.
        FromMiddle p{(static_cast<float>(x) + .5f - static_cast<float>(width) / 2) / radius,
                     (static_cast<float>(y) + .5f - static_cast<float>(height) / 2) / radius * 2};
        float distance = p.distance();
        float dashes = .7f + .3f * std::cos(p.angle() * 4 + time * fullTurn);
        float outerRing = std::exp(-std::abs(distance - .93f) * 13);
        float innerRing = .6f * std::exp(-std::abs(distance - .7f) * 24);
        float ground = .12f * std::clamp(1 - distance, 0.f, 1.f);
        return colour * std::min(1.f, (outerRing + innerRing) * dashes + ground);
    });
}

// An arrow that moves up and down. It points down at something, or up to mark an improvement.
Picture bouncingArrow(float time, Colour colour, bool isUp = false) {
    Picture picture(48, 64);
    float top = 6 + 8 * wave(time);
    auto y = [&](float below) { return isUp ? 64 - top - below : top + below; };
    Shape shape = polygon({{17, y(0)}, {31, y(0)}, {31, y(18)}, {43, y(18)}, {24, y(42)}, {5, y(18)}, {17, y(18)}});
    return withRim(fill(picture, shape, gradient(mix(colour, rgb(0xFFFFFF), .6f), colour, top, top + 42)), 2);
}

// A ring around which a light with a tail runs.
Picture turningRing(float time, float radius, Colour colour) {
    int size = static_cast<int>(radius * 2.4f);
    auto middle = static_cast<float>(size) / 2;
    return Picture(size, size).mapPixels([&](int x, int y, Colour) {
        FromMiddle p{static_cast<float>(x) + .5f - middle, static_cast<float>(y) + .5f - middle};
        float distance = std::abs(p.distance() - radius);
        float behindLight = std::fmod(time - p.angle() / fullTurn + 2, 1.f);  // 0 at the light, almost 1 before it
        float light = std::exp(-behindLight * 3) * std::min(1.f, behindLight * 20);
        return mix(colour, rgb(0xFFFFFF), .5f * std::exp(-behindLight * 5)) *
               std::min(1.f, std::exp(-distance * .32f) * (.15f + light));
    });
}

// Rays that spread out and fade, behind something that the player has gained.
Picture burst(float time, Colour colour, int width, int height) {
    return Picture(width, height).mapPixels([&](int x, int y, Colour) {
        FromMiddle p{static_cast<float>(x * 2 - width) / static_cast<float>(width),
                     static_cast<float>(y * 2 - height) / static_cast<float>(height)};
        float distance = p.distance();
        float rays = .6f + .4f * std::sin(p.angle() * 12 + time * 3);
        float front = std::exp(-std::abs(distance - time) * 6);
        float brightness = (1 - distance) * (1 - time) * (rays + front);
        return mix(colour, rgb(0xFFFFFF), front * .5f) * std::clamp(brightness, 0.f, 1.f);
    });
}

// Burning flames. The last frame is followed by the first without a visible jump.
Picture flames(float time, int width, int height) {
    return Picture(width, height * 2).mapPixels([&](int x, int y, Colour) {
        float offsetX = (static_cast<float>(x * 2 - width) + 1) / static_cast<float>(width);
        float up = (static_cast<float>(height) - static_cast<float>(y)) / static_cast<float>(height);
        up += .14f * std::sqrt(std::max(0.f, 1 - offsetX * offsetX));  // the base of the fire is round
        if (up < 0) return Colour{};
        auto flicker = [&](float moved) {
            return noise(offsetX * 3, up * 2.5f - moved * 5, 71) + .5f * noise(offsetX * 6, up * 5 - moved * 9, 72);
        };
        // Fades from the flicker of the next round to that of this round, so that the end fits the start.
        float flickering = std::lerp(flicker(time + 1), flicker(time), time);
        float heat = .95f - up * 1.15f - offsetX * offsetX * (.5f + up) + .55f * flickering;
        heat = std::clamp(heat * 1.5f, 0.f, 1.f);
        float base = std::min(1.f, up * 3.5f), edge = std::clamp((1 - std::abs(offsetX)) * 4, 0.f, base);
        Colour redToOrange = mix(rgb(0xC02408), rgb(0xFF8A14), std::min(1.f, heat * 1.3f) * base);
        Colour hot = mix(redToOrange, rgb(0xFFE490), std::max(0.f, heat * 1.6f - .9f) * base * base);
        return hot * (std::min(1.f, heat * 1.8f) * edge);
    });
}

Picture campfire(float time) {
    const Picture& tiles = Flare::picture("images/tilesets/tileset_grassland.png");
    Picture picture(140, 200), logs = scaled(tiles.cropped({1055, 667, 49, 48}), 2.);
    return drawCentred(picture, logs, 70, 94).draw(flames(time, 64, 90), 38, 12);
}

// A small star that appears and vanishes.
Picture twinkle(float time) {
    Picture picture(32, 32);
    float size = 15 * std::sin(time * fullTurn / 2);
    return fill(picture, star({16, 16}, std::max(1.f, size), 4, .22f), rgb(0xFFF4B0));
}

// Sparkles at the feet of a player who wears special shoes.
Picture footprint(float time) {
    Picture picture(200, 200);
    return drawCentred(picture, scaled(twinkle(time), 3.), 100, 60);
}

// A text followed by up to three dots, for what goes on at the moment. The text doesn't move when dots are added. It is
// drawn right of the middle, because there is the middle of the banner behind it.
Picture captionWithDots(const char* text, float time) {
    constexpr int width = 400, height = 44, bannerMiddle = width / 2 + 65;
    Lettering style{.size = 30, .bold = .06f};
    auto dots = static_cast<size_t>(time * 3.99f);
    Picture line = lettering(text + std::string(dots, '.'), style);
    int left = bannerMiddle - lettering(text, style).width / 2;
    return Picture(width, height).draw(line, left, (height - line.height) / 2);
}

const Colour amber = rgb(0xFFB83A), green = rgb(0x52E03A), red = rgb(0xFF3A22), azure = rgb(0x3A8CFF);

// A title over the head of a player. A light runs over its letters, but not over their dark rim.
Picture title(float time, const char* name, Colour colour) {
    constexpr int width = 220, height = 60;
    Colour pale = mix(colour, rgb(0xFFFFE0), .7f);
    Picture letters = lettering(name, {.size = 30, .paint = gradient(pale, colour, .1f, .8f), .bold = .035f});
    Picture picture(width, height);
    drawCentred(picture, letters, width / 2, height / 2);
    return picture.mapPixels([&](int x, int, Colour pixel) {
        float lightX = (time * 1.6f - .3f) * width;
        float distance = std::abs(static_cast<float>(x) - lightX) / 26;
        float brightness = std::max({pixel[0], pixel[1], pixel[2]});
        return pixel + Colour{1, 1, 1, 0} * (brightness * .25f * std::clamp(1 - distance, 0.f, 1.f));
    });
}

// A brick that a player carries in the dragon city. Its colour shows its value.
Picture brick(float time, uint32_t colour) {
    constexpr int width = 72, height = 64;
    Picture texture = colourGraded(stoneTexture(width, height), {.7f, 1.9f, 0});
    auto stoneOfColour = [&](Colour light) {
        return [&texture, light](Point p, float) {
            float grey = texture.row(static_cast<int>(p.y))[static_cast<int>(p.x)][0];
            Colour lit = light * (.45f + .8f * grey);
            lit[3] = 1;
            return lit;
        };
    };
    float y = 14 + 6 * wave(time);
    Shape front = polygon({{8, y + 10}, {44, y + 18}, {44, y + 38}, {8, y + 30}});
    Shape side = polygon({{44, y + 18}, {64, y + 8}, {64, y + 28}, {44, y + 38}});
    Shape top = polygon({{8, y + 10}, {28, y}, {64, y + 8}, {44, y + 18}});
    Picture picture(width, height);
    fill(picture, front, stoneOfColour(rgb(colour)));
    fill(picture, side, stoneOfColour(mix(rgb(colour), black, .4f)));
    fill(picture, top, stoneOfColour(mix(rgb(colour), rgb(0xFFFFFF), .4f)));
    return scaled(withRim(picture, 1.5f), 48, 43);
}

// A weapon that floats up and down in front of rays of light.
Picture floatingWeapon(float time, Arm arm, Colour light) {
    Picture picture = burst(.35f, light, 260, 300);
    return drawCentred(picture, largeArm(arm, 190), 130, 150 + static_cast<int>(8 * std::sin(time * fullTurn)));
}

// A glowing magic circle, as it marks the place of a teleporter: four rings, in which two triangles turn.
Picture spellCircle(float time) {
    constexpr int size = 260;
    constexpr Point middle{size / 2.f, size / 2.f};
    auto ring = [&](float radius) { return outline(disc(middle, radius), 2); };
    auto triangle = [&](float startAngle) {
        std::vector<Point> corners;
        for (int i = 0; i < 3; ++i) {
            float angle = (startAngle + static_cast<float>(i) / 3) * fullTurn;
            corners.push_back({middle.x + 100 * std::cos(angle), middle.y + 100 * std::sin(angle)});
        }
        return outline(polygon(corners), 2);
    };
    Shape rings = joined(joined(ring(116), ring(101)), joined(ring(50), ring(22)));
    Shape lines = joined(rings, joined(triangle(time / 3), triangle(.5f - time / 3)));
    return Picture(size, size).mapPixels([&](int x, int y, Colour) {
        float distance = std::max(0.f, lines({static_cast<float>(x) + .5f, static_cast<float>(y) + .5f}));
        float line = std::exp(-distance * .9f);
        float light = std::exp(-distance * .16f) * (.3f + .15f * wave(time));
        return mix(rgb(0xB060FF), rgb(0xFFFFFF), line * .7f) * std::min(1.f, line + light);
    });
}

// A compass whose needle turns round and round.
Picture compass(float time) {
    constexpr float middle = 38, needleLength = 26;
    Picture picture(76, 76);
    Shape rim = disc({middle, middle}, 36), dial = disc({middle, middle}, 30);
    fill(picture, rim, metal(rim, 8));
    fill(picture, dial, gradient(rgb(0xF4E6C0), rgb(0xB99A62), 8, 68));
    for (int mark = 0; mark < 4; ++mark) {
        float angle = static_cast<float>(mark) * fullTurn / 4;
        fill(picture, disc({middle + 25 * std::cos(angle), middle + 25 * std::sin(angle)}, 2), rgb(0x5A3A1C));
    }
    float angle = fullTurn * (time + .04f * std::sin(time * fullTurn * 3));
    Point direction{std::cos(angle), std::sin(angle)};
    Point left{middle - 5 * direction.y, middle + 5 * direction.x};
    Point right{middle + 5 * direction.y, middle - 5 * direction.x};
    Point redTip{middle + needleLength * direction.x, middle + needleLength * direction.y};
    Point darkTip{middle - needleLength * direction.x, middle - needleLength * direction.y};
    fill(picture, polygon({redTip, left, right}), rgb(0xD02818));
    fill(picture, polygon({darkTip, left, right}), rgb(0x3A3A44));
    return fill(picture, disc({middle, middle}, 3.5f), gold);
}

struct Rocket {
    Point position;
    float start;  // the time at which it explodes
    Colour colour;
};

// The sparks of an exploded rocket: short lines that fly outwards, sink and fade. `age` goes from 0 to 1.
void drawSparks(Picture& picture, const Rocket& rocket, float age) {
    constexpr float sparks = 40;
    float remaining = 1 - age;
    for (float spark = 0; spark < sparks; ++spark) {
        float angle = spark * fullTurn / sparks;
        float speed = 100 + std::fmod(spark * 3, 5.f) * 18;
        float distance = speed * (1 - remaining * remaining * remaining);
        auto at = [&](float part) {
            return Point{rocket.position.x + std::cos(angle) * distance * part,
                         rocket.position.y + std::sin(angle) * distance * part + 60 * age * age};
        };
        fill(picture, stroke({at(.7f), at(1)}, 9 - 4 * age), [&](Point, float depth) {
            Colour light = mix(rocket.colour, rgb(0xFFFFFF), std::min(.8f, depth * .3f));
            light[3] = std::min(1.f, remaining * 2.5f) * std::min(1.f, depth * .5f);
            return light;
        });
    }
}

// Three rockets that explode one after the other.
Picture fireworks(float time) {
    constexpr float duration = .6f;  // of each explosion
    const Rocket rockets[] = {{{230, 190}, 0, red}, {{610, 150}, .18f, azure}, {{420, 260}, .36f, amber}};
    Picture picture(840, 520);
    for (const Rocket& rocket : rockets) {
        float age = (time - rocket.start) / duration;
        if (age > 0 && age < 1) drawSparks(picture, rocket, age);
    }
    return picture;
}

// A chest in the world, enlarged. `part` is its place in the image of the tiles, `footX` and `footY` are the point of
// it that stands at the chest's position.
Picture chest(Box part, int footX, int footY) {
    constexpr double enlarged = 2.4;
    Picture picture(140, 140), wood = Flare::picture("images/tilesets/tileset_dungeon.png").cropped(part);
    wood = sharpened(scaled(colourGraded(wood, {.66f, 1.35f, 1.2f}), enlarged), 1.2f, .6f);
    return picture.draw(wood, 70 - static_cast<int>(footX * enlarged), 70 - static_cast<int>(footY * enlarged));
}

Picture closedChest(float) { return chest({645, 806, 30, 29}, 13, 28); }
Picture openChest(float) { return chest({858, 969, 41, 36}, 13, 35); }

const std::vector<Animation> clips{
    {"chest", 1, closedChest, "icon/npc"},
    {"509000005", 1, closedChest, "icon/npc"},  // the chest of the treasure island
    {"chest", 1, openChest, "icon/npc", "die"},
    {"zhinanzhen", 24, compass},
    {"FS_huoqiu", 12, [](float time) { return floatingWeapon(time, Arm::Sword, rgb(0xFF5A1E)); }},
    {"FS_bingqiu", 12, [](float time) { return floatingWeapon(time, Arm::Staff, rgb(0x4AA8FF)); }},
    {"TJ_MaBi", 12, [](float time) { return floatingWeapon(time, Arm::Daggers, rgb(0xB050FF)); }},
    {"DS_fufeng", 12, [](float time) { return floatingWeapon(time, Arm::Bow, rgb(0x6AE070)); }},
    {"fazhen", 16, spellCircle},
    {"1", 12, [](float time) { return title(time, "初出茅庐", rgb(0x6AC86A)); }},
    {"2", 12, [](float time) { return title(time, "哥布林克星", rgb(0x4AA0FF)); }},
    {"3", 12, [](float time) { return title(time, "屠牛勇士", rgb(0xFF7A2A)); }},
    {"4", 12, [](float time) { return title(time, "一方豪侠", rgb(0xE060FF)); }},
    {"5", 12, [](float time) { return title(time, "英雄统帅", rgb(0xFFC83A)); }},
    {"sw_1", 12, [](float time) { return title(time, "崭露头角", rgb(0x6AC86A)); }},
    {"sw_2", 12, [](float time) { return title(time, "小有名气", rgb(0x4AA0FF)); }},
    {"sw_3", 12, [](float time) { return title(time, "声名远播", rgb(0xE060FF)); }},
    {"sw_4", 12, [](float time) { return title(time, "名动四方", rgb(0xFF7A2A)); }},
    {"sw_5", 12, [](float time) { return title(time, "威震天下", rgb(0xFFC83A)); }},
    {"1000210", 12, [](float time) { return title(time, "龙城之主", rgb(0xFFB020)); }},
    {"1000211", 12, [](float time) { return title(time, "一方领主", rgb(0xE060FF)); }},
    {"1000212", 12, [](float time) { return title(time, "副领主", rgb(0x4AA0FF)); }},
    {"zhuan1", 8, [](float time) { return brick(time, 0x6E7C86); }},
    {"zhuan2", 8, [](float time) { return brick(time, 0xB0703A); }},
    {"zhuan3", 8, [](float time) { return brick(time, 0xB8C4CC); }},
    {"zhuan4", 8, [](float time) { return brick(time, 0xE8B23A); }},
    {"zhuan5", 8, [](float time) { return brick(time, 0xB04CE0); }},
    {"qiu_hong", 16, [](float time) { return liquid(time, rgb(0xE8281C), Left); }},
    {"qiu_lan", 16, [](float time) { return liquid(time, rgb(0x2E6CF0), Right); }},
    {"qiu_tiao_hong", 8, [](float time) { return surface(time, red, Left); }},
    {"qiu_tiao_lan", 8, [](float time) { return surface(time, azure, Right); }},
    {"jinyanzengzhang", 8, [](float time) { return glow(60, 6, 3, amber, time); }},
    {"jindutiao", 8, [](float time) { return glow(70, 10, 4, amber, time); }},
    {"huxiguang", 12, [](float time) { return turningRing(wave(time) * .2f, 29, amber); }},
    {"guajizhong", 12, [](float time) { return turningRing(time, 31, green); }},
    {"effect_fujin", 12, [](float time) { return turningRing(time, 31, azure); }},
    {"hetitishi", 12, [](float time) { return turningRing(time, 31, red); }},
    {"101", 12, [](float time) { return turningRing(time, 42, amber); }},  // around what goals bring
    {"102", 12, [](float time) { return turningRing(time, 42, red); }},
    {"103", 12, [](float time) { return turningRing(time, 42, green); }},
    {"104", 12, [](float time) { return turningRing(time, 42, amber); }},
    {"105", 12, [](float time) { return turningRing(time, 42, azure); }},
    {"106_1", 12, [](float time) { return turningRing(time, 42, green); }},
    {"106_2", 12, [](float time) { return turningRing(time, 42, green); }},
    {"106_3", 12, [](float time) { return turningRing(time, 42, green); }},
    {"10015", 12, [](float time) { return turningRing(time, 42, azure); }},
    {"guanyin", 12, [](float time) { return turningRing(time, 56, amber); }},  // behind a full bottle
    {"huodongtishi", 12, [](float time) { return turningRing(time, 42, amber); }},
    {"anniuyindao", 12, [](float time) { return glow(142, 46, 8, amber, time); }},
    {"anniutongyong", 12, [](float time) { return glow(122, 50, 8, amber, time); }},
    {"anniutongyong2", 12, [](float time) { return glow(122, 50, 8, red, time); }},
    {"tanbao_kuang", 12, [](float time) { return glow(70, 70, 6, amber, time); }},
    {"renwuwancheng", 12, [](float time) { return glow(244, 54, 6, amber, time); }},
    {"zidongxunlu", 8, [](float time) { return captionWithDots("自动寻路中", time); }},
    {"zidongzhandou", 8, [](float time) { return captionWithDots("自动战斗中", time); }},
    {"huodejingyan", 10, [](float time) { return burst(time, green, 240, 80); }},
    {"zhandouli_js", 10, [](float time) { return burst(time, amber, 320, 110); }},
    {"zhandouli_yx", 10, [](float time) { return burst(time, azure, 320, 110); }},
    {"shengjichenggong", 10, [](float time) { return burst(time, amber, 360, 140); }},
    {"zhenbao_jinjiechenggong", 10, [](float time) { return burst(time, rgb(0xC070FF), 420, 200); }},
    {"jihuochenggong", 10, [](float time) { return burst(time, green, 360, 140); }},
    {"saodang", 10, [](float time) { return burst(time, amber, 360, 140); }},
    {"yanhua", 20, fireworks},
    {"shenbing_shengxing", 10, [](float time) { return burst(time, azure, 360, 140); }},
    {"shenbing_shengjie", 10, [](float time) { return burst(time, rgb(0xC070FF), 360, 140); }},
    {"zhulinghecheng1", 10, [](float time) { return turningRing(time, 56, azure); }},
    {"zhulinghecheng2", 10, [](float time) { return burst(time, azure, 300, 200); }},
    {"qianghuachenggong", 10, [](float time) { return burst(time, amber, 160, 120); }},
    {"ronglianchenggong_huoyan", 12, [](float time) { return flames(time, 150, 170); }},
    {"ronglianchenggong_1", 10, [](float time) { return burst(time, amber, 260, 200); }},
    {"ronglianchenggong_2", 10, [](float time) { return burst(time, red, 320, 240); }},
    {"ronglianshengji", 10, [](float time) { return burst(time, green, 360, 260); }},
    {"baoshisj", 10, [](float time) { return burst(time, azure, 120, 120); }},
    {"qianghuashibai", 10, [](float time) { return burst(time, red, 160, 120); }},
    {"feirubeibao", 8, [](float time) { return burst(time, amber, 90, 90); }},
    {"huishou", 10, [](float time) { return burst(time, green, 100, 100); }},
    {"lvjiantou", 8, [](float time) { return scaled(bouncingArrow(time, green, true), .6); }},
    {"huangjiantou", 8, [](float time) { return scaled(bouncingArrow(time, amber, true), .6); }},
    {"xuanzhongjiantou", 8, [](float time) { return bouncingArrow(time, amber); }},
    {"npcSelect", 12, [](float time) { return ring(time, green, 48); }},
    {"anSelect", 12, [](float time) { return ring(time, red, 48); }},
    {"neigong", 16, [](float time) { return liquid(time, azure, Right).draw(liquid(time, azure, Left), 0, 0); }},
    {"zs_huoyan", 12, [](float time) { return flames(time, 70, 60); }},
    {"lunhuijihuo", 12, [](float time) { return turningRing(time, 26, rgb(0xC070FF)); }},
    {"shifa", 10, [](float time) { return burst(time, azure, 200, 200); }},
    {"baoxiang", 12, [](float time) { return turningRing(time, 36, rgb(0xFFD34A)); }},
    {"zuanshi", 8, [](float time) { return twinkle(time); }},
    {"1000200", 12, [](float time) { return title(time, "王城之主", rgb(0xFFC83A)); }},
    // The following animations are shown in the scene, most of them on the ground. Only the last two belong to a window
    // and to the loading screen.
    {"anquanqu", 12, [](float time) { return ring(time, rgb(0x8AF0B0), 40); }, "player"},
    {"bonfire", 12, campfire, "player"},
    {"bonfire_r", 12, [](float time) { return ring(time, amber, 150); }, "player"},
    {"FS_mofadun", 12, [](float time) { return Picture(140, 250).draw(turningRing(time, 56, azure), 3, 6); }, "player"},
    {"FS_huoqiang", 12, [](float time) { return flames(time, 70, 90); }, "player"},
    {"sswc_m", 12, [](float time) { return flames(time, 70, 190); }, "player"},
    {"gc_jiantou", 8, [](float time) { return scaled(bouncingArrow(time, red, true), 2.); }, "player"},
    {"104501411", 12, footprint, "icon/neiguan"},
    {"blossom", 12, footprint, "icon/neiguan"},
    {"104501412", 12, footprint, "icon/neiguan"},
    {"rose", 12, footprint, "icon/neiguan"},
    {"dun_5", 12, [](float time) { return floatingWeapon(time, Arm::Shield, rgb(0x4AA8FF)); }, "icon/neiguan"},
    {"loading", 12, [](float time) { return turningRing(time, 46, amber); }, "icon/neiguan"},
};

// Equipment that windows show large, with the number of its icon.
constexpr std::pair<const char*, int> largeEquipment[] = {
    {"plate_helm", 160}, {"belt", 208}, {"plate_gauntlets", 162}, {"necklace_white", 215}, {"plate_boots", 164}};
// A picture that floats up and down in front of rays of light.
Animation floating(const char* name, const Picture& picture, const char* folder = "icon/effect") {
    auto draw = [picture](float time) {
        Picture frame = burst(.35f, amber, 220, 220);
        return drawCentred(frame, picture, 110, 104 + static_cast<int>(12 * wave(time)));
    };
    return {name, 10, draw, folder};
}
// A whole suit of armour, without anybody who wears it.
Picture emptyArmour() {
    Figure armour({.layers = {"avatar/male/plate_boots", "avatar/male/plate_greaves", "avatar/male/plate_gauntlets",
                              "avatar/male/plate_cuirass", "avatar/male/plate_helm"},
                   .scale = 3.6,
                   .shadow = 0});
    const Picture& frame = armour.frame("stance", 0, Facing::DownRight).picture;
    return frame.cropped(frame.visibleBox());
}
// The special rings that a player can awaken, with the colours of the ring and of its stone.
constexpr std::tuple<const char*, uint32_t, uint32_t> rings[] = {
    {"tj_2", 0xC0CCD8, 0x6AC8FF}, {"tj_3", 0xE0B15C, 0xE02818}, {"tj_4", 0xC0CCD8, 0x2A62E8},
    {"tj_5", 0xE0B15C, 0x28B848}, {"tj_6", 0x9A7AD0, 0xC050F0}, {"tj_7", 0xE0B15C, 0xF0A020},
    {"tj_8", 0x5A6070, 0xF0F4FF}};

// The light around a figure in the divine outfit, by the tier of the outfit.
constexpr std::pair<const char*, uint32_t> halos[] = {{"guanghuan_1", 0x6AE070},
                                                      {"guanghuan_2", 0x5AB4FF},
                                                      {"guanghuan_3", 0xC070FF},
                                                      {"guanghuan_4", 0xFFB43A},
                                                      {"guanghuan_5", 0xFF5A2A}};
// Smaller pictures of the light around a figure in the divine outfit, for windows that enlarge them.
constexpr std::pair<const char*, uint32_t> smallHalos[] = {
    {"qiling_1", 0x5AB4FF}, {"qiling_2", 0xFFB43A}, {"qiling_3", 0xFF5A2A}};
Animation halo(const char* name, Colour colour, float radius = 84) {
    auto draw = [colour, radius](float time) {
        Picture picture = turningRing(time, radius, colour);
        Picture innerRing = turningRing(1 - time, radius * 2 / 3, mix(colour, rgb(0xFFFFFF), .3f));
        return drawCentred(picture, innerRing, picture.width / 2, picture.height / 2);
    };
    return {name, 12, draw};
}

// The light around the login gift of each of the seven days.
constexpr uint32_t giftLights[] = {0xFFD060, 0x6AE070, 0x5AB4FF, 0xC070FF, 0xFF7AB0, 0xFF8A2A, 0xFF4A3A};

// Titles that windows show among the prizes: for the best duellists, and for the leader of the guild that wins the
// throne.
struct Prize {
    const char *id, *name;
    uint32_t colour;
};
constexpr Prize prizes[] = {{"11", "天下第一", 0xFFC83A},      {"12", "一代宗师", 0xB8D4F0},
                            {"13", "名动江湖", 0xE09A5A},      {"1000221", "一城之主", 0x4AA0FF},
                            {"1000222", "铁壁之王", 0xFF7A2A}, {"1000223", "不败王座", 0xFFC83A}};

// The names of the eight sides in the battle for the dragon city. A name floats over each place that its side has
// captured.
constexpr const char* sides[] = {"青龙", "白虎", "朱雀", "玄武", "麒麟", "凤凰", "天狼", "赤焰"};

// A shield with a character on it, beside the head of a player. It shows his side in a battle, that he leads a team, or
// his rank in the season.
Picture badge(std::string_view character, Colour colour) {
    Picture picture(40, 46);
    Shape shield = polygon({{4, 4}, {36, 4}, {36, 26}, {20, 42}, {4, 26}});
    fill(picture, shield, gold);
    fill(picture, grown(shield, -3), gradient(mix(colour, rgb(0xFFFFFF), .25f), mix(colour, black, .35f), 4, 42));
    Picture letter = lettering(character, {.size = 21, .paint = rgb(0xFFFBE0), .rim = 1.5f, .bold = .06f});
    return withRim(drawCentred(picture, letter, 20, 19), 1);
}
const std::tuple<const char*, const char*, uint32_t> badges[] = {
    {"team_1", "朱", 0xD0281C},  {"team_2", "青", 0x2A62D8},  {"duizhang", "队", 0x6AC86A},
    {"saiji_1", "锐", 0x3C9A4A}, {"saiji_2", "精", 0x3A78D0}, {"saiji_3", "传", 0xB04AD0}};

void writeBadge(const std::string& out, const std::string& name, std::string_view character, uint32_t colour) {
    constexpr int towardsHead = 25;  // moves the badge closer to the player's head
    Picture shield = badge(character, rgb(colour));
    Sprite sprite(shield, shield.width / 2 + towardsHead, shield.height / 2);
    ClipWriter().write(out + "/assets/img/android/other/" + name, {.frames = {{&sprite, 0}}});
}

void write(const std::string& out, const Animation& animation) {
    std::vector<Sprite> sprites;
    for (int i = 0; i < animation.frames; ++i)
        sprites.push_back(animation.draw(static_cast<float>(i) / static_cast<float>(animation.frames)));
    Clip clip;
    for (const Sprite& sprite : sprites) clip.frames.push_back({&sprite, 0});
    std::string folder = out + "/assets/" + animation.folder + "/android/" + animation.name + '/';
    ClipWriter().write(folder + animation.action, clip);
}

// Writes the large pictures of weapons, armour, rings and talismans for windows.
void writeEquipment(const std::string& out) {
    for (auto [name, icon] : largeEquipment) write(out, floating(name, enlarged(itemIcon(icon, 32), 4)));
    write(out, floating("greatsword", largeArm(Arm::Sword, 150)));
    write(out, floating("plate", emptyArmour()));
    write(out, floating("ring_gold", largeRing(gold, rgb(0xF0A020), 120)));
    write(out, floating("ring_red", largeRing(gold, rgb(0xE02818), 120)));
    write(out, floating("ring_silver", largeRing(rgb(0xC0CCD8), rgb(0x6AC8FF), 120)));
    for (auto [name, body, stone] : rings)
        write(out, floating(name, largeRing(rgb(body), rgb(stone), 120), "icon/neiguan"));
    for (int tier = 1; tier <= 6; ++tier) {
        std::string name = "mj_" + std::to_string(tier);
        write(out, floating(name.c_str(), talisman(tier, 128), "icon/neiguan"));
    }
}

// The name and the badge of each side in the battle for the dragon city.
void writeSides(const std::string& out) {
    constexpr uint32_t colours[] = {0x2A8AD8, 0xA0A8B0, 0xD0381C, 0x4A5AA0, 0xC89020, 0xD86AA0, 0x6A7A8A, 0xE06018};
    constexpr size_t firstCharacter = 3;  // bytes
    for (int i = 0; i < 8; ++i) {
        std::string number = std::to_string(i + 1), name = "wenzi_" + number;
        write(out, {name.c_str(), 12, [i](float time) { return title(time, sides[i], amber); }});
        writeBadge(out, "zy_" + number, std::string_view(sides[i]).substr(0, firstCharacter), colours[i]);
    }
}

// Writes the rings of light, named after the tier of the outfit or the day of the gift.
void writeHalos(const std::string& out) {
    for (auto [name, colour] : halos) write(out, halo(name, rgb(colour)));
    for (auto [name, colour] : smallHalos) write(out, halo(name, rgb(colour), 64));
    for (int day = 1; uint32_t colour : giftLights) {
        write(out, halo(("qiridenglu_" + std::to_string(day)).c_str(), rgb(colour)));
        ++day;
    }
}

void make(const std::string& out) {
    forEachInParallel(clips, [&](const Animation& animation) { write(out, animation); });
    writeEquipment(out);
    writeSides(out);
    writeHalos(out);
    for (auto [name, character, colour] : badges) writeBadge(out, name, character, colour);
    for (const Prize& prize : prizes) {
        auto draw = [&](float time) { return title(time, prize.name, rgb(prize.colour)); };
        for (const char* folder : {"icon/effect", "icon/neiguan"}) write(out, {prize.id, 12, draw, folder});
    }
}

const Step step("clips", {"demo/pack/clips.cpp", "demo/pack/figures", "demo/pack/skins", "demo/pack/art"}, make);

}  // namespace
