// Pictures for slots of items, and for the marks on the items.
#include "skins/Skins.h"

namespace {

// The colours of the qualities of items, from the lowest to the highest.
const Colour qualities[] = {rgb(0xDCD9C3), rgb(0x55E714), rgb(0x0DECFC), rgb(0xF40AFD),
                            rgb(0xFD820A), rgb(0xEA4897), rgb(0xFF2A1A)};
Colour colourOfQuality(int quality) { return qualities[std::clamp(quality, 0, 6)]; }

Picture slot(int size) {
    Picture picture(size, size);
    auto last = static_cast<float>(size);
    Shape edge = roundedBox(0, 0, last, last, 5), rim = outline(edge, 4), field = grown(edge, -4);
    fill(picture, edge, gradient(rgb(0x2E2720), rgb(0x16120E), 0, last));
    fill(picture, field, [](Point, float depth) { return rgb(0, .55f * std::max(0.f, 1 - depth / 10)); });
    return fill(picture, rim, metal(rim, 2, rgb(0x8E7B5C)));
}

// The background of an item in the colour of its quality, which is strongest at the edge.
Picture qualityGround(int quality, float strength) {
    constexpr float size = 74;
    Colour colour = colourOfQuality(quality), dark = mix(colour, rgb(0x0C0A08), .8f);
    Picture picture(static_cast<int>(size), static_cast<int>(size));
    return fill(picture, roundedBox(5, 5, 69, 69, 4), [=](Point p, float depth) {
        float edge = std::exp(-depth / 5), down = p.y / size;
        return mix(dark, colour, edge * .4f) * std::min(1.f, strength * (.45f + .35f * down + .6f * edge));
    });
}

// Draws one picture of the animated frame around a valuable item. `time` is the position in the animation, from 0 to 1.
Picture qualityFrameAt(float time, int size, Colour colour) {
    constexpr float margin = 7;
    auto half = static_cast<float>(size) / 2;
    Shape slot = roundedBox(margin, margin, half * 2 - margin, half * 2 - margin, 5), rim = outline(grown(slot, -1), 3);
    return Picture(size, size).mapPixels([&](int x, int y, Colour) {
        Point p{static_cast<float>(x) + .5f, static_cast<float>(y) + .5f};
        float distance = std::max(0.f, rim(p)), angle = std::atan2(p.y - half, p.x - half) / 6.2831853f;
        float behindLight = std::fmod(time - angle + 2, .5f) * 2;  // 0 at the next of the two lights
        float glow = std::exp(-behindLight * 5) * std::min(1.f, behindLight * 12);
        Colour core = mix(mix(colour, rgb(0x1A1410), .3f), rgb(0xFFFFFF), glow * .85f);
        float light = std::exp(-distance * 1.6f) * (.75f + .25f * glow) + std::exp(-distance * .55f) * glow * .6f;
        float coverage = std::clamp(.5f - slot(p), 0.f, 1.f);  // nothing outside, where the next slot begins
        return core * (std::min(1.f, light) * coverage);
    });
}

// The frame around a valuable item. Two lights run around it in 4 x 4 frames.
Picture qualityFrame(int size, Colour colour) {
    constexpr int columns = 4, count = 16;
    Picture frames(size * columns, size * columns);
    for (int i = 0; i < count; ++i) {
        Picture frame = qualityFrameAt(static_cast<float>(i) / count, size, colour);
        frames.draw(frame, i % columns * size, i / columns * size);
    }
    return frames;
}

// The frame around the selected slot.
Picture selection(int size) {
    Picture picture(size, size);
    auto last = static_cast<float>(size);
    Shape rim = outline(roundedBox(1, 1, last - 1, last - 1, 5), 4);
    return fill(picture, rim, metal(rim, 2, rgb(0xFFE9A0)));
}

Picture padlock(float size) {
    auto side = static_cast<int>(size);
    Picture picture(side, side);
    Shape body = roundedBox(size * .2f, size * .45f, size * .8f, size * .9f, size * .08f);
    Shape arch = outline(roundedBox(size * .3f, size * .12f, size * .7f, size * .8f, size * .2f), size * .1f);
    fill(picture, arch, rgb(0xC9CED2));
    fill(picture, body, metal(body, size * .5f));
    fill(picture, disc({size / 2, size * .65f}, size * .07f), rgb(0x2A1A08));
    return withRim(picture, std::max(1.f, size / 24));
}

Picture tick() {
    Picture picture(44, 40);
    fill(picture, stroke({{8, 20}, {17, 30}, {36, 8}}, 7), gradient(rgb(0xE4FFB0), rgb(0x58B81C), 6, 32));
    return withRim(picture, 2);
}

// A character on a small disc, as a mark in the corner of an item. Layouts draw it at about two thirds of its size.
Picture seal(const char* character, Colour colour) {
    Picture picture(36, 36);
    fill(picture, disc({18, 18}, 17), colour);
    fill(picture, outline(disc({18, 18}, 17), 2), rgb(0xFFE9B8));
    Picture drawn = lettering(character, {.size = 22, .paint = rgb(0xFFFFFF), .rim = 1});
    return drawCentred(picture, drawn, 18, 18);
}

// A star with the number 1 to 5 beside it, one below the other. It becomes redder with each number.
Picture numberedStars() {
    constexpr int size = 34, count = 5;
    Picture column(size, size * count);
    Shape shape = star({17, 14}, 13);
    for (int i = 0; i < count; ++i) {
        Picture cell(size, size);
        Colour colour = mix(rgb(0xFFE08A), rgb(0xFF5A2A), static_cast<float>(i) / (count - 1));
        fill(cell, shape, metal(shape, 6, colour));
        Picture number = lettering(std::to_string(i + 1), {.size = 15, .paint = rgb(0xFFFFFF), .rim = 1.5f});
        column.draw(drawCentred(cell, number, 25, 25), 0, i * size);
    }
    return column;
}

Picture metalMark(int size, Colour colour, const Shape& shape) {
    Picture picture(size, size);
    fill(picture, shape, metal(shape, static_cast<float>(size) / 4, colour));
    return withRim(picture, 1.2f);
}
Picture oneStar(int size, Colour colour) {
    auto half = static_cast<float>(size) / 2;
    return metalMark(size, colour, star({half, half + 1}, half - 2));
}
// Marks for the level of forged equipment. Ten stars are replaced by a moon, and ten moons by a sun.
Picture moon(Colour colour) { return metalMark(30, colour, without(disc({14, 15}, 12), disc({20, 12}, 10))); }
Picture sun(Colour colour) { return metalMark(30, colour, star({15, 15}, 13, 12, .68f)); }

// The hole for a soul stone in a piece of equipment.
Picture stoneHole(bool isFilled) {
    Picture picture(28, 28);
    Shape edge = disc({14, 14}, 13), rim = outline(edge, 2.5f), stone = polygon({{14, 5}, {22, 11}, {14, 23}, {6, 11}});
    fill(picture, edge, gradient(rgb(0x16120E), rgb(0x2E2720), 0, 28));
    if (isFilled) fill(picture, stone, metal(stone, 5, rgb(0x3CC8F0)));
    return fill(picture, rim, metal(rim, 2, rgb(0x8E7B5C)));
}

// A pulsing dot with a character on it, in 5 x 2 frames. It marks something new. `character` may be empty.
Picture pulsingDot(int size, Colour colour, const char* character) {
    constexpr int columns = 5, count = 10;
    Picture frames(size * columns, size * count / columns);
    auto half = static_cast<float>(size) / 2;
    for (int i = 0; i < count; ++i) {
        Picture frame(size, size);
        float strength = .5f + .5f * std::cos(static_cast<float>(i) * .62831853f);
        frame.mapPixels([&](int x, int y, Colour) {
            float distance = std::hypot(static_cast<float>(x) + .5f - half, static_cast<float>(y) + .5f - half) / half;
            return colour * (strength * .8f * std::clamp(1.6f - distance * 1.6f, 0.f, 1.f));
        });
        Paint paint = gradient(mix(colour, rgb(0xFFFFFF), .45f), colour, half * .5f, half * 1.5f);
        fill(frame, disc({half, half}, half * .52f), paint);
        fill(frame, outline(disc({half, half}, half * .56f), 1.5f), rgb(0xFFF3D8));
        Lettering style{.size = half * .75f, .paint = rgb(0xFFFFFF), .rim = 1};
        if (*character) drawCentred(frame, lettering(character, style), size / 2, size / 2);
        frames.draw(frame, i % columns * size, i / columns * size);
    }
    return frames;
}

// Labels such as "VIP1", "VIP2" and so on, one below the other.
Picture numberedLabels(const char* text, int count, Colour colour) {
    constexpr int width = 64, height = 28;
    Picture column(width, height * count);
    for (int i = 0; i < count; ++i) {
        Picture label(width, height);
        fill(label, roundedBox(0, 0, width, height, 5), colour);
        Picture words = lettering(text + std::to_string(i + 1), {.size = 17, .rim = 1.5f});
        column.draw(drawCentred(label, words, width / 2, height / 2), 0, i * height);
    }
    return column;
}

Picture caption(const char* text, int width) {
    Picture picture(width, 30);
    return drawCentred(picture, lettering(text, {.size = 17, .rim = 2}), width / 2, 15);
}

const Skins slots{
    {"comp.gezi_beibao1", [] { return slot(70); }},
    {"comp.gezi_60", [] { return slot(60); }},
    {"comp.gezi_x1", [] { return slot(80); }},
    {"comp.gezi_cloose_1", [] { return selection(70); }},
    {"yuanbaozhuanpan.xuanzhong", [] { return selection(74); }},
    {"comp.xuanzhonggou", tick},
    {"comp.lock", [] { return padlock(20); }},
    {"comp.yuan_shuzi", [] { return framedByRing(Picture(28, 28, rgb(0x1A1613)), 28, 2); }},
    {"comp.bao", [] { return seal("保", rgb(0x2C6CB0)); }},
    {"comp.ling", [] { return seal("灵", rgb(0x1E9A8A)); }},
    {"comp.zhuang", [] { return seal("装", rgb(0x3C8A28)); }},
    {"comp.zhan", [] { return seal("战", rgb(0xB0301C)); }},
    {"comp.fa", [] { return seal("法", rgb(0x2450C0)); }},
    {"comp.dao", [] { return seal("道", rgb(0x7A3AB0)); }},
    {"comp.clip_xingxing", numberedStars},
    {"zuoshang.clip_xing", numberedStars},
    {"comp.xing1", [] { return oneStar(24, rgb(0xFFD75A)); }},
    {"comp.xing2", [] { return oneStar(24, rgb(0x6A6052)); }},
    {"comp.xing3", [] { return oneStar(24, rgb(0x9A9A9A)); }},
    {"shenbinglu.xing1", [] { return oneStar(24, rgb(0x8AD8FF)); }},
    {"shenbinglu.xing2", [] { return oneStar(24, rgb(0x6AE070)); }},
    {"shenbinglu.xing3", [] { return oneStar(24, rgb(0xFFD75A)); }},
    {"shenbinglu.yue2", [] { return oneStar(24, rgb(0xFF9A3A)); }},
    {"shenbinglu.yue1", [] { return oneStar(24, rgb(0xFF5A4A)); }},
    {"shenbinglu.jie1",
     [] {
         return metalMark(24, rgb(0xD8A8FF), polygon({{12, 2}, {21, 12}, {12, 22}, {3, 12}}));
     }},
    {"zb_zhuzao.zb_xing", [] { return oneStar(30, rgb(0xFFD75A)); }},
    {"zb_zhuzao.zb_xing1", [] { return oneStar(30, rgb(0x6A6052)); }},
    {"zb_zhuzao.zb_yue", [] { return moon(rgb(0xB8D8FF)); }},
    {"zb_zhuzao.zb_yue1", [] { return moon(rgb(0x6A6052)); }},
    {"zb_zhuzao.zb_tai", [] { return sun(rgb(0xFF9A3A)); }},
    {"zb_zhuzao.zb_tai1", [] { return sun(rgb(0x6A6052)); }},
    {"comp.baoshi_1", [] { return stoneHole(false); }},
    {"comp.baoshi_2", [] { return stoneHole(true); }},
    {"comp.tipsxing", [] { return oneStar(20, rgb(0xFFD75A)); }},
    {"comp.tipsxing1", [] { return oneStar(20, rgb(0x6A6052)); }},
    {"comp.tipsxinghui", [] { return oneStar(20, rgb(0x9A9A9A)); }},
    {"comp.xingx_1", [] { return oneStar(34, rgb(0xFFD75A)); }},
    {"comp.xingx_2", [] { return oneStar(34, rgb(0x6A6052)); }},
    {"yongzhezhilu.tz.yuan1", [] { return oneStar(15, rgb(0xFFD75A)); }},
    {"yongzhezhilu.tz.yuan2", [] { return oneStar(15, rgb(0x6A6052)); }},
    {"comp.clip_hongdian", [] { return pulsingDot(30, rgb(0xE81E14), ""); }},
    {"comp.clip_sc", [] { return pulsingDot(36, rgb(0xE0A020), "藏"); }},
    {"comp.clip_qh", [] { return pulsingDot(36, rgb(0x3C9A28), "强"); }},
    {"beibao.suo", [] { return padlock(64); }},
    {"beibao.kaiqi", [] { return caption("开启", 52); }},
    {"beibao.tequan", [] { return caption("特权", 110); }},
    {"beibao.clip_tequan", [] { return numberedLabels("特权", 12, rgb(0x6A2A9A, .85f)); }},
    {"beibao.clip_vip", [] { return numberedLabels("VIP", 15, rgb(0x9A5A10, .85f)); }},
    {"comp.clip_vip1", [] { return numberedLabels("VIP", 15, rgb(0x9A5A10, .85f)); }},
};

// The icon for each place of the equipment: weapon, armour, helmet, two rings, two bracelets, necklace, belt, shield,
// boots, star.
constexpr int wornIcons[] = {99, 161, 160, 200, 203, 162, 162, 212, 208, 121, 164, 214};

// An empty place of the equipment. It is drawn in six colours, one below the other: one for each kind of outfit. The
// soul outfit has no shield and no star. In their places, the client shows the shield and the hat of the divine outfit.
Picture emptyPlace(int place) {
    constexpr uint32_t soul = 0x7A5AB0, divine = 0xB0503A;
    constexpr int shield = 10, star = 12, hatIcon = 152, size = 70;
    Picture column(size, size * 6);
    int y = 0;
    for (uint32_t outfit : {0x8E8474u, soul, 0xB08A3Au, divine, 0x4A7AB0u, 0x4A9A6Au}) {
        bool isReplaced = outfit == soul && (place == shield || place == star);
        int icon = isReplaced && place == star ? hatIcon : wornIcons[place - 1];
        Colour colour = rgb(isReplaced ? divine : outfit);
        Picture picture = slot(size);
        picture.draw(faded(tinted(itemIcon(icon, 52), colour), .7f), 9, 9);
        column.draw(picture, 0, y);
        y += size;
    }
    return column;
}

// A point on the meridians of a hero.
Picture meridianPoint() {
    Picture picture(48, 48);
    Shape ball = disc({24, 24}, 22);
    fill(picture, ball, metal(ball, 20, rgb(0x3A72C8)));
    return picture.draw(goldRing(48, 5), 0, 0);
}

const Skins others{
    {"comp.clip_gezi",
     [] {
         return stacked({slot(72), colourGraded(slot(72), {1, 1.5f})});
     }},  // 1 x 2
    {"hero.xuewei", meridianPoint},
    {"hero.jingmai", [] { return Picture(12, 12, rgb(0xD9AE5E, .8f)); }},  // the lines between the points
};
const Skins places("juese.gezi_#", 1, 12, emptyPlace);
// The icons of the buttons with which the player selects the kind of equipment that he wants to forge. Buttons with
// numbers from 20 on belong to the divine outfit.
constexpr int partIcons[] = {99, 161, 160, 200, 203, 162, 162, 212, 208, 164};
constexpr int divineIcons[] = {160, 207, 199, 213, 122, 70, 208, 164, 214, 161, 99};
const Skins targets("zb_zhuzao.but_#", 0, 9, [](int place) { return itemIcon(partIcons[place], 70); });
const Skins divineTargets("zb_zhuzao.but_#", 20, 30, [](int part) { return itemIcon(divineIcons[part - 20], 70); });
const Skins hat("zb_zhuzao.but_#", 62, 62, [](int) { return itemIcon(152, 70); });
const Skins equipmentGrounds("comp.tips_#", 0, 6, [](int colour) { return qualityGround(colour, 1); });
const Skins itemGrounds("comp.tips_#xian", 0, 6, [](int colour) { return qualityGround(colour, .7f); });
const Skins frames("comp.gezi60.tx_item_#", 0, 8, [](int i) { return qualityFrame(84, colourOfQuality(i + 1)); });

}  // namespace
