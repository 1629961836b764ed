// Small pictures for money, for the marks on a map, and for texts.
#include "skins/Skins.h"

namespace {

Picture coin(Colour colour, const char* character) {
    Picture picture(32, 32);
    Shape edge = disc({16, 16}, 14);
    fill(picture, edge, metal(edge, 5, colour));
    fill(picture, disc({16, 16}, 9.5f), mix(colour, rgb(0x3A1E06), .35f));
    drawCentred(picture, lettering(character, {.size = 15, .rim = 0}), 16, 16);
    return withRim(picture, 1);
}

// A bar of gold in the traditional shape of a boat.
Picture ingot(Colour colour) {
    Picture picture(32, 32);
    Shape hull = polygon({{2, 12}, {9, 15}, {23, 15}, {30, 12}, {26, 25}, {21, 27}, {11, 27}, {6, 25}});
    Shape dome = disc({16, 14}, 7);
    fill(picture, dome, metal(dome, 12, colour));
    fill(picture, hull, metal(hull, 12, colour));
    return withRim(picture, 1.2f);
}

// The mark of a character or thing on a map.
Picture mapDot(Colour colour) {
    constexpr int size = 14;
    constexpr float half = size / 2;
    Picture picture(size, size);
    fill(picture, disc({half, half}, half - 1), rgb(0x14100C));
    return fill(picture, disc({half, half}, half - 2.5f),
                gradient(mix(colour, rgb(0xFFFFFF), .5f), colour, 2, half * 2));
}

// An arrow that points up: with a broad shaft, or else as a slim arrowhead for the player's position on the map.
Picture arrow(Colour colour, int size, bool hasShaft) {
    float s = static_cast<float>(size);
    Shape withShaft = polygon({{s * .5f, s * .1f},
                               {s * .88f, s * .5f},
                               {s * .64f, s * .5f},
                               {s * .64f, s * .88f},
                               {s * .36f, s * .88f},
                               {s * .36f, s * .5f},
                               {s * .12f, s * .5f}});
    Shape arrowhead = polygon({{s * .5f, s * .08f}, {s * .85f, s * .85f}, {s * .5f, s * .66f}, {s * .15f, s * .85f}});
    Picture picture(size, size);
    Paint paint = gradient(mix(colour, rgb(0xFFFFFF), .6f), colour, 0, s);
    return withRim(fill(picture, hasShaft ? withShaft : arrowhead, paint), 1.4f);
}

// The needle of a wheel of fortune. The client turns it around the middle of the picture, so its lower half is empty.
Picture needle() {
    Picture picture(40, 264);
    Shape shaft = roundedBox(18, 30, 22, 132, 2), head = polygon({{20, 2}, {36, 44}, {20, 34}, {4, 44}});
    fill(picture, shaft, rgb(0xB06A1E));
    return withRim(fill(picture, head, gradient(rgb(0xFFF6C8), rgb(0xF0902A), 2, 44)), 1.6f);
}

// The mark of an exit on the map: a swirl of blue light.
Picture exitMark() {
    Picture picture(36, 36);
    Shape swirl = disc({18, 18}, 14);
    fill(picture, swirl, [](Point p, float depth) {
        float turn = std::atan2(p.y - 18, p.x - 18) * 2 + depth * .55f;
        return mix(rgb(0x1E5AC8), rgb(0xBFF0FF), .5f + .5f * std::sin(turn));
    });
    return withRim(fill(picture, outline(swirl, 2), rgb(0xE6FBFF)), 1.5f);
}

// The sign of a mail: an opened envelope once the mail is read.
Picture envelope(bool isOpen) {
    Picture picture(36, 36);
    Colour paper = isOpen ? rgb(0x9C8E70) : rgb(0xF2E2B4), ink = rgb(0x5A3C18);
    if (isOpen) fill(picture, polygon({{3, 16}, {18, 4}, {33, 16}}), mix(paper, ink, .35f));
    Shape body = roundedBox(3, isOpen ? 15 : 8, 33, 31, 2);
    fill(picture, body, gradient(mix(paper, rgb(0xFFFFFF), .3f), paper, 8, 31));
    Shape flap = isOpen ? polygon({{3, 31}, {18, 20}, {33, 31}}) : polygon({{3, 8}, {18, 21}, {33, 8}});
    fill(picture, outline(flap, 1.5f), ink);
    if (!isOpen) fill(picture, disc({18, 21}, 4), rgb(0xC8281A));  // the seal
    return withRim(picture, 1.2f);
}

// A thing from the art for scenes, made small enough for a map.
Picture small(const char* path, Box part, int size) {
    Picture thing = Flare::picture(path).cropped(part);
    thing = thing.cropped(thing.visibleBox());
    double factor = static_cast<double>(size) / std::max(thing.width, thing.height);
    Picture picture(size, size);
    return drawCentred(picture, colourGraded(scaled(thing, factor), {.8f, 1.3f, 1.2f}), size / 2, size / 2);
}

// The sign that the player has to wait: a ring of dots on a dark disc. The brightest dot moves by one in each of the 12
// frames.
Picture waiting() {
    constexpr int size = 120, columns = 6, count = 12;  // `count` of the frames, and of the dots
    constexpr float middle = size / 2.f;
    Picture frames(size * columns, size * count / columns);
    for (int i = 0; i < count; ++i) {
        Picture dots(size, size), frame(size, size);
        for (int dot = 0; dot < count; ++dot) {
            float angle = static_cast<float>(dot) * .5235988f;
            float age = static_cast<float>((i - dot + count) % count) / count;  // 0 is the brightest
            Point centre{middle + std::cos(angle) * 40, middle + std::sin(angle) * 40};
            fill(dots, disc(centre, 7.5f - 4 * age), rgb(0xFFCF6A, 1 - .85f * age));
        }
        fill(frame, disc({middle, middle}, middle - 2), rgb(0x0A0C14, .72f));
        frame.draw(withRim(dots, 1), 0, 0);
        frames.draw(frame, i % columns * size, i / columns * size);
    }
    return frames;
}

// A message on a coloured stripe, which fades out to both sides.
Picture banner(const char* text, Colour colour) {
    Picture picture(360, 72);
    picture.mapPixels(
        [&](int x, int, Colour) { return colour * std::max(0.f, 1 - std::abs(static_cast<float>(x - 180)) / 180); });
    return drawCentred(picture, lettering(text, {.size = 38, .rim = 3, .bold = .06f}), 180, 36);
}

// The signs of all currencies, one below the other: ingots, bound ingots, coins, bound coins, dragon coins and points.
// Bound money can't be given to other players.
Picture currencies() {
    constexpr int size = 32, count = 6;
    const Picture signs[count] = {ingot(rgb(0xF4BC3C)),      ingot(rgb(0xE88A2A)),      coin(rgb(0xE8B040), "金"),
                                  coin(rgb(0xE8B040), "金"), coin(rgb(0x4AC8F0), "龙"), coin(rgb(0x9A7AE0), "分")};
    Picture column(size, size * count);
    for (int i = 0; i < count; ++i) column.draw(signs[i], 0, i * size);
    return column;
}

const Skins marks{
    {"comp.clip_qianbi", currencies},
    {"comp.jinbi", [] { return coin(rgb(0xE8B040), "金"); }},
    {"comp.yuanbao", [] { return ingot(rgb(0xF4BC3C)); }},
    {"comp.bangdingqianbi", [] { return coin(rgb(0xE8B040), "金"); }},
    {"comp.longbi", [] { return coin(rgb(0x4AC8F0), "龙"); }},
    {"comp.ronglianbi", [] { return coin(rgb(0xE8602A), "炼"); }},
    {"comp.jifen", [] { return coin(rgb(0x9A7AE0), "分"); }},
    {"comp.myjiantou", [] { return arrow(rgb(0x4CD82A), 26, false); }},
    {"comp.hong", [] { return mapDot(rgb(0xE82A1C)); }},
    {"comp.lan", [] { return mapDot(rgb(0x3C8CFF)); }},
    {"comp.lv", [] { return mapDot(rgb(0x46D028)); }},
    {"comp.zi", [] { return mapDot(rgb(0xB04CF0)); }},
    {"comp.chukou", exitMark},
    {"comp.zhizhen", needle},
    {"youjian.weidu", [] { return envelope(false); }},
    {"youjian.yidu", [] { return envelope(true); }},
    {"comp.xiaobaoxiang",
     [] {
         return small("images/tilesets/tileset_grassland.png", {1236, 361, 52, 44}, 30);
     }},
    {"denglu.clip_dengdai", waiting},
    {"yongzhezhilu.icon_jz", [] { return framedByRing(skillIcon(22, 15, rgb(0xB06A1E)), 15, 2); }},
    {"zhiyin.jinru", [] { return banner("进入精简模式", rgb(0x1E5A1E, .8f)); }},
    {"zhiyin.tuichu", [] { return banner("退出精简模式", rgb(0x6A1A12, .8f)); }},
};

}  // namespace
