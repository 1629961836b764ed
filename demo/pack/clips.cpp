// Small moving pictures of the interface and of the world that are no figures.
#include "art/draw.h"
#include "art/text.h"
#include "figures/Clip.h"
#include "figures/Figure.h"
#include "skins/Skins.h"
#include "Step.h"

namespace {

constexpr float turn = 6.2831853f;

// What a clip shows at `time`, from 0 to 1 over its length. The middle is where it is put.
struct Moving {
    const char* name;
    int frames;
    std::function<Picture(float time)> draw;
    const char* folder = "icon/effect";
    const char* action = "idle";
};

float wave(float time, float phase = 0) { return .5f + .5f * std::sin((time + phase) * turn); }

// Half of a globe that is 100 high: red life on the left, blue mana on the right.
Picture liquid(float time, Colour colour, int side) {
    return Picture(104, 104).each([&](int x, int y, Colour) {
        float across = static_cast<float>(x) - 51.5f, down = static_cast<float>(y) - 51.5f,
              away = std::hypot(across, down);
        float shown =
            std::clamp(50.5f - away, 0.f, 1.f) * std::clamp(across * static_cast<float>(side) + .5f, 0.f, 1.f);
        float drift = time * turn, swirl = std::sin(across * .11f + std::sin(down * .09f + drift) * 1.6f) *
                                           std::cos(down * .12f - std::cos(across * .07f + drift));
        float depth = std::sqrt(std::max(0.f, 1 - away * away / 2600));
        Colour lit =
            colour * (.35f + .75f * depth + .18f * swirl) + rgb(0xFFFFFF) * (.10f * std::max(0.f, swirl - .5f));
        lit[3] = 1;
        return lit * shown;
    });
}

Picture surface(float time, Colour colour, int side) {
    return Picture(104, 14).each([&](int x, int y, Colour) {
        float across = static_cast<float>(x) - 51.5f;
        float level = 7 + 1.6f * std::sin(across * .16f + time * turn) + std::sin(across * .07f - time * turn);
        float away = std::abs(static_cast<float>(y) + .5f - level),
              edge = std::clamp((46 - std::abs(across)) / 8, 0.f, 1.f);
        float shown = std::clamp(across * static_cast<float>(side) + .5f, 0.f, 1.f) * edge;
        return mix(colour, rgb(0xFFFFFF), .65f) * (shown * std::clamp(1.6f - away * .7f, 0.f, 1.f));
    });
}

// Light that runs around a frame or breathes in it.
Picture glow(float width, float height, float corner, Colour colour, float time) {
    constexpr float rim = 14;
    Picture picture(static_cast<int>(width + rim * 2), static_cast<int>(height + rim * 2));
    Shape edge = slab(rim, rim, rim + width, rim + height, corner);
    return picture.each([&](int x, int y, Colour) {
        Point p{static_cast<float>(x) + .5f, static_cast<float>(y) + .5f};
        float away = std::abs(edge(p)), angle = std::atan2(p.y - rim - height / 2, p.x - rim - width / 2) / turn;
        float behind = std::fmod(time - angle + 2, 1.f), comet = std::exp(-behind * 4) * std::min(1.f, behind * 20);
        float strength = std::exp(-away * .45f) * (.35f + .2f * wave(time * 2) + .6f * comet);
        return mix(colour, rgb(0xFFFFFF), comet * .6f) * std::min(1.f, strength);
    });
}

// Lies on the ground around somebody's feet.
Picture ring(float time, Colour colour, float radius) {
    int width = static_cast<int>(radius * 2.4f), height = width / 2;
    return Picture(width, height).each([&](int x, int y, Colour) {
        float across = (static_cast<float>(x) + .5f - static_cast<float>(width) / 2) / radius;
        float down = (static_cast<float>(y) + .5f - static_cast<float>(height) / 2) / radius * 2;
        float away = std::hypot(across, down), angle = std::atan2(down, across);
        float dashes = .7f + .3f * std::cos(angle * 4 + time * turn);
        float outer = std::exp(-std::abs(away - .93f) * 13), inner = .6f * std::exp(-std::abs(away - .7f) * 24);
        return colour * std::min(1.f, (outer + inner) * dashes + .12f * std::clamp(1 - away, 0.f, 1.f));
    });
}

// Points down at something, or up for what is better.
Picture bouncingArrow(float time, Colour colour, bool isUp = false) {
    Picture picture(48, 64);
    float top = 6 + 8 * wave(time);
    auto y = [&](float below) { return isUp ? 64 - top - below : top + below; };
    Shape shape = polygon({{17, y(0)}, {31, y(0)}, {31, y(18)}, {43, y(18)}, {24, y(42)}, {5, y(18)}, {17, y(18)}});
    return rimmed(fill(picture, shape, vertical(mix(colour, rgb(0xFFFFFF), .6f), colour, top, top + 42)), 2);
}

Picture turningRing(float time, float radius, Colour colour) {
    int size = static_cast<int>(radius * 2.4f);
    auto middle = static_cast<float>(size) / 2;
    return Picture(size, size).each([&](int x, int y, Colour) {
        float across = static_cast<float>(x) + .5f - middle, down = static_cast<float>(y) + .5f - middle;
        float away = std::abs(std::hypot(across, down) - radius),
              behind = std::fmod(time - std::atan2(down, across) / turn + 2, 1.f);
        return mix(colour, rgb(0xFFFFFF), .5f * std::exp(-behind * 5)) *
               std::min(1.f, std::exp(-away * .32f) * (.15f + std::exp(-behind * 3) * std::min(1.f, behind * 20)));
    });
}

// Rays that open behind something that was gained.
Picture burst(float time, Colour colour, int width, int height) {
    return Picture(width, height).each([&](int x, int y, Colour) {
        float across = static_cast<float>(x * 2 - width) / static_cast<float>(width);
        float down = static_cast<float>(y * 2 - height) / static_cast<float>(height), away = std::hypot(across, down);
        float rays = .6f + .4f * std::sin(std::atan2(down, across) * 12 + time * 3),
              front = std::exp(-std::abs(away - time) * 6);
        return mix(colour, rgb(0xFFFFFF), front * .5f) * std::clamp((1 - away) * (1 - time) * (rays + front), 0.f, 1.f);
    });
}

// Fire that burns for ever: what rises out of it at the end is there at the beginning.
Picture flames(float time, int width, int height) {
    return Picture(width, height * 2).each([&](int x, int y, Colour) {
        float across = (static_cast<float>(x * 2 - width) + 1) / static_cast<float>(width);
        float up = (static_cast<float>(height) - static_cast<float>(y)) / static_cast<float>(height);
        up += .14f * std::sqrt(std::max(0.f, 1 - across * across));
        if (up < 0) return Colour{};
        auto tongue = [&](float moved) {
            return noise(across * 3, up * 2.5f - moved * 5, 71) + .5f * noise(across * 6, up * 5 - moved * 9, 72);
        };
        float heat =
            .95f - up * 1.15f - across * across * (.5f + up) + .55f * std::lerp(tongue(time + 1), tongue(time), time);
        heat = std::clamp(heat * 1.5f, 0.f, 1.f);
        float foot = std::min(1.f, up * 3.5f), edge = std::clamp((1 - std::abs(across)) * 4, 0.f, foot);
        Colour hot = mix(mix(rgb(0xC02408), rgb(0xFF8A14), std::min(1.f, heat * 1.3f) * foot), rgb(0xFFE490),
                         std::max(0.f, heat * 1.6f - .9f) * foot * foot);
        return hot * (std::min(1.f, heat * 1.8f) * edge);
    });
}

Picture campfire(float time) {
    const Picture& tiles = Flare::picture("images/tilesets/tileset_grassland.png");
    Picture picture(140, 200), logs = scaled(tiles.cut({1055, 667, 49, 48}), 2.);
    return layCentred(picture, logs, 70, 94).lay(flames(time, 64, 90), 38, 12);
}

Picture twinkle(float time) {
    Picture picture(32, 32);
    float size = 15 * std::sin(time * turn / 2);
    return fill(picture, star({16, 16}, std::max(1.f, size), 4, .22f), rgb(0xFFF4B0));
}

Picture footprint(float time) {
    Picture picture(200, 200);
    return layCentred(picture, scaled(twinkle(time), 3.), 100, 60);
}

// The words stay in the middle of their banner, which is right of where the clip is put, and the dots follow them.
Picture captionWithDots(const char* text, float time) {
    constexpr int width = 400, aside = 65;
    Lettering style{.size = 30, .bold = .06f};
    Picture picture(width, 44);
    Picture line = lettering(text + std::string(static_cast<size_t>(time * 3.99f), '.'), style);
    return picture.lay(line, width / 2 + aside - lettering(text, style).width / 2, (44 - line.height) / 2);
}

const Colour amber = rgb(0xFFB83A), green = rgb(0x52E03A), red = rgb(0xFF3A22), azure = rgb(0x3A8CFF);

// Over the head of who wears it: light runs over the letters, and leaves their rim dark.
Picture title(float time, const char* name, Colour colour) {
    Colour pale = mix(colour, rgb(0xFFFFE0), .7f);
    Picture letters = lettering(name, {.size = 30, .paint = vertical(pale, colour, .1f, .8f), .bold = .035f});
    Picture picture(220, 60);
    layCentred(picture, letters, 110, 30);
    return picture.each([&](int x, int, Colour pixel) {
        float away = std::abs(static_cast<float>(x) - (time * 1.6f - .3f) * 220) / 26;
        float bright = std::max({pixel[0], pixel[1], pixel[2]});
        return pixel + Colour{1, 1, 1, 0} * (bright * .25f * std::clamp(1 - away, 0.f, 1.f));
    });
}

// Carried home from another's wall: of stone, in the colour of what it is worth.
Picture brick(float time, uint32_t colour) {
    Picture picture(72, 64);
    Picture rough = graded(stone(72, 64), {.7f, 1.9f, 0});
    auto hewn = [&](Colour light) {
        return [&rough, light](Point p, float) {
            Colour lit = light * (.45f + .8f * rough.row(static_cast<int>(p.y))[static_cast<int>(p.x)][0]);
            lit[3] = 1;
            return lit;
        };
    };
    float top = 14 + 6 * wave(time);
    Shape front = polygon({{8, top + 10}, {44, top + 18}, {44, top + 38}, {8, top + 30}});
    Shape side = polygon({{44, top + 18}, {64, top + 8}, {64, top + 28}, {44, top + 38}});
    Shape upper = polygon({{8, top + 10}, {28, top}, {64, top + 8}, {44, top + 18}});
    fill(picture, front, hewn(rgb(colour)));
    fill(picture, side, hewn(mix(rgb(colour), black, .4f)));
    fill(picture, upper, hewn(mix(rgb(colour), rgb(0xFFFFFF), .4f)));
    return scaled(rimmed(picture, 1.5f), 48, 43);
}

// A weapon that floats in its own light.
Picture floating(float time, Arm arm, Colour light) {
    Picture picture = burst(.35f, light, 260, 300);
    return layCentred(picture, largeArm(arm, 190), 130, 150 + static_cast<int>(8 * std::sin(time * turn)));
}

// Triangles turn in rings, as on the ground where one is taken elsewhere.
Picture spellCircle(float time) {
    constexpr int size = 260;
    constexpr Point middle{size / 2.f, size / 2.f};
    auto ring = [&](float radius) { return outline(disc(middle, radius), 2); };
    auto triangle = [&](float begin) {
        std::vector<Point> corners;
        for (int i = 0; i < 3; ++i) {
            float angle = (begin + static_cast<float>(i) / 3) * turn;
            corners.push_back({middle.x + 100 * std::cos(angle), middle.y + 100 * std::sin(angle)});
        }
        return outline(polygon(corners), 2);
    };
    Shape lines = joined(joined(joined(ring(116), ring(101)), joined(ring(50), ring(22))),
                         joined(triangle(time / 3), triangle(.5f - time / 3)));
    return Picture(size, size).each([&](int x, int y, Colour) {
        float away = std::max(0.f, lines({static_cast<float>(x) + .5f, static_cast<float>(y) + .5f}));
        float line = std::exp(-away * .9f), light = std::exp(-away * .16f) * (.3f + .15f * wave(time));
        return mix(rgb(0xB060FF), rgb(0xFFFFFF), line * .7f) * std::min(1.f, line + light);
    });
}

// Looks for the north, and doesn't find it.
Picture compass(float time) {
    constexpr float middle = 38, needle = 26;
    Picture picture(76, 76);
    Shape rim = disc({middle, middle}, 36), face = disc({middle, middle}, 30);
    fill(picture, rim, metal(rim, 8));
    fill(picture, face, vertical(rgb(0xF4E6C0), rgb(0xB99A62), 8, 68));
    for (int mark = 0; mark < 4; ++mark) {
        float angle = static_cast<float>(mark) * turn / 4;
        fill(picture, disc({middle + 25 * std::cos(angle), middle + 25 * std::sin(angle)}, 2), rgb(0x5A3A1C));
    }
    float angle = turn * (time + .04f * std::sin(time * turn * 3)), across = std::cos(angle), down = std::sin(angle);
    for (auto [side, colour] : {std::pair(1.f, 0xD02818u), std::pair(-1.f, 0x3A3A44u)}) {
        Point tip{middle + needle * side * across, middle + needle * side * down};
        fill(picture,
             polygon({tip, {middle - 5 * down, middle + 5 * across}, {middle + 5 * down, middle - 5 * across}}),
             rgb(colour));
    }
    return fill(picture, disc({middle, middle}, 3.5f), gold);
}

// Rockets that open one after the other, and sink.
Picture fireworks(float time) {
    struct Rocket {
        Point at;
        float begins;
        Colour colour;
    };
    const Rocket rockets[] = {{{230, 190}, 0, red}, {{610, 150}, .18f, azure}, {{420, 260}, .36f, amber}};
    constexpr float sparks = 40;
    Picture picture(840, 520);
    for (const Rocket& rocket : rockets) {
        float age = (time - rocket.begins) / .6f, left = 1 - age;
        if (age <= 0 || age >= 1) continue;
        for (float spark = 0; spark < sparks; ++spark) {
            float angle = spark * turn / sparks,
                  reach = (100 + std::fmod(spark * 3, 5.f) * 18) * (1 - left * left * left);
            auto at = [&](float part) {
                return Point{rocket.at.x + std::cos(angle) * reach * part,
                             rocket.at.y + std::sin(angle) * reach * part + 60 * age * age};
            };
            fill(picture, stroke({at(.7f), at(1)}, 9 - 4 * age), [&](Point, float depth) {
                Colour light = mix(rocket.colour, rgb(0xFFFFFF), std::min(.8f, depth * .3f));
                light[3] = std::min(1.f, left * 2.5f) * std::min(1.f, depth * .5f);
                return light;
            });
        }
    }
    return picture;
}

// Stands in the world; its lid closed, or open.
Picture chest(Box part, int footX, int footY) {
    constexpr double size = 2.4;
    Picture picture(140, 140), wood = Flare::picture("images/tilesets/tileset_dungeon.png").cut(part);
    wood = sharpened(scaled(graded(wood, {.66f, 1.35f, 1.2f}), size), 1.2f, .6f);
    return picture.lay(wood, 70 - static_cast<int>(footX * size), 70 - static_cast<int>(footY * size));
}

Picture closedChest(float) { return chest({645, 806, 30, 29}, 13, 28); }

const std::vector<Moving> clips{
    {"chest", 1, closedChest, "icon/npc"},
    {"509000005", 1, closedChest, "icon/npc"},  // the one of the island
    {"chest", 1,
     [](float) {
         return chest({858, 969, 41, 36}, 13, 35);
     },
     "icon/npc", "die"},
    {"zhinanzhen", 24, compass},
    {"FS_huoqiu", 12, [](float time) { return floating(time, Arm::Sword, rgb(0xFF5A1E)); }},
    {"FS_bingqiu", 12, [](float time) { return floating(time, Arm::Staff, rgb(0x4AA8FF)); }},
    {"TJ_MaBi", 12, [](float time) { return floating(time, Arm::Daggers, rgb(0xB050FF)); }},
    {"DS_fufeng", 12, [](float time) { return floating(time, Arm::Bow, rgb(0x6AE070)); }},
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
    {"qiu_hong", 16, [](float time) { return liquid(time, rgb(0xE8281C), -1); }},
    {"qiu_lan", 16, [](float time) { return liquid(time, rgb(0x2E6CF0), 1); }},
    {"qiu_tiao_hong", 8, [](float time) { return surface(time, red, -1); }},
    {"qiu_tiao_lan", 8, [](float time) { return surface(time, azure, 1); }},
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
    {"neigong", 16, [](float time) { return liquid(time, azure, 1).lay(liquid(time, azure, -1), 0, 0); }},
    {"zs_huoyan", 12, [](float time) { return flames(time, 70, 60); }},
    {"lunhuijihuo", 12, [](float time) { return turningRing(time, 26, rgb(0xC070FF)); }},
    {"shifa", 10, [](float time) { return burst(time, azure, 200, 200); }},
    {"baoxiang", 12, [](float time) { return turningRing(time, 36, rgb(0xFFD34A)); }},
    {"zuanshi", 8, [](float time) { return twinkle(time); }},
    {"1000200", 12, [](float time) { return title(time, "王城之主", rgb(0xFFC83A)); }},
    // on the ground of the world
    {"anquanqu", 12, [](float time) { return ring(time, rgb(0x8AF0B0), 40); }, "player"},
    {"bonfire", 12, campfire, "player"},
    {"bonfire_r", 12, [](float time) { return ring(time, amber, 150); }, "player"},
    {"FS_mofadun", 12, [](float time) { return Picture(140, 250).lay(turningRing(time, 56, azure), 3, 6); }, "player"},
    {"FS_huoqiang", 12, [](float time) { return flames(time, 70, 90); }, "player"},
    {"sswc_m", 12, [](float time) { return flames(time, 70, 190); }, "player"},
    {"gc_jiantou", 8, [](float time) { return scaled(bouncingArrow(time, red, true), 2.); }, "player"},
    {"104501411", 12, footprint, "icon/neiguan"},
    {"blossom", 12, footprint, "icon/neiguan"},
    {"104501412", 12, footprint, "icon/neiguan"},
    {"rose", 12, footprint, "icon/neiguan"},
    {"dun_5", 12, [](float time) { return floating(time, Arm::Shield, rgb(0x4AA8FF)); }, "icon/neiguan"},
    {"loading", 12, [](float time) { return turningRing(time, 46, amber); }, "icon/neiguan"},
};

// Equipment that is shown large, by the icon of its kind: it floats in a light.
constexpr std::pair<const char*, int> shown[] = {
    {"plate_helm", 160}, {"belt", 208}, {"plate_gauntlets", 162}, {"necklace_white", 215}, {"plate_boots", 164}};
Moving floating(const char* name, const Picture& thing, const char* folder = "icon/effect") {
    return {name, 10,
            [thing](float time) {
                Picture picture = burst(.35f, amber, 220, 220);
                return layCentred(picture, thing, 110, 104 + static_cast<int>(12 * wave(time)));
            },
            folder};
}
// As if somebody invisible wore it.
Picture emptyArmour() {
    Figure armour({.layers = {"avatar/male/plate_boots", "avatar/male/plate_greaves", "avatar/male/plate_gauntlets",
                              "avatar/male/plate_cuirass", "avatar/male/plate_helm"},
                   .scale = 3.6,
                   .shadow = 0});
    const Picture& worn = armour.frame("stance", 0, 5).picture;
    return worn.cut(worn.content());
}
// Special rings, by the stages that wake them.
constexpr std::tuple<const char*, uint32_t, uint32_t> rings[] = {
    {"tj_2", 0xC0CCD8, 0x6AC8FF}, {"tj_3", 0xE0B15C, 0xE02818}, {"tj_4", 0xC0CCD8, 0x2A62E8},
    {"tj_5", 0xE0B15C, 0x28B848}, {"tj_6", 0x9A7AD0, 0xC050F0}, {"tj_7", 0xE0B15C, 0xF0A020},
    {"tj_8", 0x5A6070, 0xF0F4FF}};

// The light around a tier of the divine outfit, warmer with each.
constexpr std::pair<const char*, uint32_t> halos[] = {{"guanghuan_1", 0x6AE070},
                                                      {"guanghuan_2", 0x5AB4FF},
                                                      {"guanghuan_3", 0xC070FF},
                                                      {"guanghuan_4", 0xFFB43A},
                                                      {"guanghuan_5", 0xFF5A2A}};
// Windows enlarge it around a figure.
constexpr std::pair<const char*, uint32_t> smallHalos[] = {
    {"qiling_1", 0x5AB4FF}, {"qiling_2", 0xFFB43A}, {"qiling_3", 0xFF5A2A}};
Moving halo(const char* name, Colour colour, float radius = 84) {
    return {name, 12, [colour, radius](float time) {
                Picture picture = turningRing(time, radius, colour);
                Picture inner = turningRing(1 - time, radius * 2 / 3, mix(colour, rgb(0xFFFFFF), .3f));
                return layCentred(picture, inner, picture.width / 2, picture.height / 2);
            }};
}

// Around the gift of each day on which somebody comes back.
constexpr uint32_t giftLights[] = {0xFFD060, 0x6AE070, 0x5AB4FF, 0xC070FF, 0xFF7AB0, 0xFF8A2A, 0xFF4A3A};

// Titles that a page shows among its prizes: of the best duellists, and of who leads a guild to the throne.
struct Prize {
    const char *id, *name;
    uint32_t colour;
};
constexpr Prize prizes[] = {{"11", "天下第一", 0xFFC83A},      {"12", "一代宗师", 0xB8D4F0},
                            {"13", "名动江湖", 0xE09A5A},      {"1000221", "一城之主", 0x4AA0FF},
                            {"1000222", "铁壁之王", 0xFF7A2A}, {"1000223", "不败王座", 0xFFC83A}};

// Over what a side of the guild city holds.
constexpr const char* sides[] = {"青龙", "白虎", "朱雀", "玄武", "麒麟", "凤凰", "天狼", "赤焰"};

// Beside the head of a player: for whom he fights, that he leads, or how he does in the season.
Picture badge(std::string_view sign, Colour colour) {
    Picture picture(40, 46);
    Shape shield = polygon({{4, 4}, {36, 4}, {36, 26}, {20, 42}, {4, 26}});
    fill(picture, shield, gold);
    fill(picture, grown(shield, -3), vertical(mix(colour, rgb(0xFFFFFF), .25f), mix(colour, black, .35f), 4, 42));
    Picture letter = lettering(sign, {.size = 21, .paint = rgb(0xFFFBE0), .rim = 1.5f, .bold = .06f});
    return rimmed(layCentred(picture, letter, 20, 19), 1);
}
const std::tuple<const char*, const char*, uint32_t> badges[] = {
    {"team_1", "朱", 0xD0281C},  {"team_2", "青", 0x2A62D8},  {"duizhang", "队", 0x6AC86A},
    {"saiji_1", "锐", 0x3C9A4A}, {"saiji_2", "精", 0x3A78D0}, {"saiji_3", "传", 0xB04AD0}};

void writeBadge(const std::string& out, const std::string& name, std::string_view sign, uint32_t colour) {
    constexpr int nearer = 25;  // to his head, from where badges are put
    Picture shield = badge(sign, rgb(colour));
    Sprite drawn(shield, shield.width / 2 + nearer, shield.height / 2);
    ClipWriter().write(out + "/assets/img/android/other/" + name, {.frames = {{&drawn, 0}}});
}

void write(const std::string& out, const Moving& moving) {
    std::vector<Sprite> sprites;
    for (int i = 0; i < moving.frames; ++i)
        sprites.push_back(moving.draw(static_cast<float>(i) / static_cast<float>(moving.frames)));
    Clip clip;
    for (const Sprite& sprite : sprites) clip.frames.push_back({&sprite, 0});
    ClipWriter().write(out + "/assets/" + moving.folder + "/android/" + moving.name + '/' + moving.action, clip);
}

void make(const std::string& out) {
    eachTogether(clips, [&](const Moving& moving) { write(out, moving); });
    for (auto [name, icon] : shown) write(out, floating(name, enlarged(itemIcon(icon, 32), 4)));
    write(out, floating("greatsword", largeArm(Arm::Sword, 150)));
    write(out, floating("plate", emptyArmour()));
    write(out, floating("ring_gold", largeRing(gold, rgb(0xF0A020), 120)));
    write(out, floating("ring_red", largeRing(gold, rgb(0xE02818), 120)));
    write(out, floating("ring_silver", largeRing(rgb(0xC0CCD8), rgb(0x6AC8FF), 120)));
    for (int i = 0; i < 8; ++i) {
        std::string name = "wenzi_" + std::to_string(i + 1);
        write(out, {name.c_str(), 12, [i](float time) { return title(time, sides[i], amber); }});
        constexpr uint32_t colours[] = {0x2A8AD8, 0xA0A8B0, 0xD0381C, 0x4A5AA0, 0xC89020, 0xD86AA0, 0x6A7A8A, 0xE06018};
        writeBadge(out, "zy_" + std::to_string(i + 1), std::string_view(sides[i]).substr(0, 3), colours[i]);
    }
    for (auto [name, sign, colour] : badges) writeBadge(out, name, sign, colour);
    for (auto [name, colour] : halos) write(out, halo(name, rgb(colour)));
    for (auto [name, colour] : smallHalos) write(out, halo(name, rgb(colour), 64));
    for (int day = 0; uint32_t colour : giftLights)
        write(out, halo(("qiridenglu_" + std::to_string(++day)).c_str(), rgb(colour)));
    for (auto [name, body, stone] : rings)
        write(out, floating(name, largeRing(rgb(body), rgb(stone), 120), "icon/neiguan"));
    for (const Prize& prize : prizes)
        for (const char* folder : {"icon/effect", "icon/neiguan"})
            write(out, {prize.id, 12, [&](float time) { return title(time, prize.name, rgb(prize.colour)); }, folder});
    for (int tier = 1; tier <= 6; ++tier) {
        std::string name = "mj_" + std::to_string(tier);
        write(out, floating(name.c_str(), talisman(tier, 128), "icon/neiguan"));
    }
}

const Step step("clips", {"demo/pack/clips.cpp", "demo/pack/figures", "demo/pack/skins", "demo/pack/art"}, make);

}  // namespace
