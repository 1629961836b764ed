// Grounds and signs that the layouts of windows put below and beside their texts.
#include "skins/Skins.h"

namespace {

// A row of a list in each of these colours, one above the other.
Picture rows(std::initializer_list<uint32_t> colours) {
    constexpr int size = 64;
    Picture all(size, size * static_cast<int>(colours.size()));
    int y = 0;
    for (uint32_t colour : colours) {
        Picture row(size, size);
        Shape edge = slab(0, 0, size, size, 6);
        fill(row, edge, vertical(mix(rgb(colour), rgb(0x15120F), .55f), mix(rgb(colour), rgb(0x15120F), .8f), 0, size));
        all.lay(fill(row, outline(edge, 2), mix(rgb(colour), rgb(0xB08A48), .5f)), 0, y);
        y += size;
    }
    return all;
}

// Asks to put something here.
Picture plusSign() {
    Picture picture(64, 64);
    fill(picture, joined(slab(8, 27, 56, 37, 4), slab(27, 8, 37, 56, 4)),
         vertical(rgb(0xFFF1C8), rgb(0xC8924A), 8, 56));
    return rimmed(picture, 1.5f);
}

// Points to what is folded away, then down to what is shown.
Picture unfolding() {
    Picture all(20, 40);
    Paint light = vertical(rgb(0xFFF1C8), rgb(0xE8A23C), 0, 40);
    fill(all, polygon({{5, 3}, {16, 10}, {5, 17}}), light);
    return fill(all, polygon({{3, 25}, {17, 25}, {10, 36}}), light);
}

// There is more below, and then no more.
Picture moreBelow() {
    Picture picture(40, 44);
    fill(picture, stroke({{8, 5}, {20, 16}, {32, 5}}, 5), vertical(rgb(0xFFF1C8), rgb(0xE8A23C), 4, 18));
    return rimmed(picture, 1.5f);
}

// Towards what the player is to tap: 0 up, then clockwise.
Picture guide(int direction) {
    Picture picture(40, 40);
    Point tip{20, 3}, left{3, 22}, right{37, 22}, inLeft{13, 22}, inRight{27, 22}, footLeft{13, 37}, footRight{27, 37};
    std::vector<Point> corners{tip, right, inRight, footRight, footLeft, inLeft, left};
    for (Point& p : corners)
        for (int i = 0; i < direction; ++i) p = {40 - p.y, p.x};
    return rimmed(fill(picture, polygon(corners), vertical(rgb(0xFFF0A0), rgb(0xF08A1C), 0, 40)), 2);
}

// A circle of signs on which a figure stands.
Picture circle(int size) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    picture.each([&](int x, int y, Colour) {
        float away = std::hypot(static_cast<float>(x) - half, static_cast<float>(y) - half) / half;
        return rgb(0x7FA0BE) * std::max(0.f, .5f - .5f * away);  // cooler than faces, which stand before it
    });
    for (float ring : {.96f, .88f, .5f}) fill(picture, outline(disc({half, half}, half * ring), 2), rgb(0xD9AE5E, .5f));
    for (int i = 0; i < 12; ++i) {
        float turn = static_cast<float>(i) * .5236f, x = half + std::cos(turn) * half * .7f,
              y = half + std::sin(turn) * half * .7f;
        fill(picture, star({x, y}, half * .1f, i % 2 ? 4 : 6), rgb(0xD9AE5E, .45f));
    }
    return picture;
}

// Stretched with 12,12,12,12.
const Skins grounds{
    {"comp.clip_diwen",
     [] {
         return rows({0x3A322A, 0x5A4B3A});
     }},                  // every other row of a list; 1 x 2
    {"comp.clip_pinzhi",  // by quality, from 1 on
     [] {
         return rows({0x55E714, 0x0DECFC, 0xF40AFD, 0xFD820A, 0xEA4897, 0xFF2A1A, 0xFF2A1A});
     }},
    {"comp.btn_tianjia", plusSign},
    {"comp.xiala", moreBelow},         // 1 x 2
    {"comp.clip_zhankai", unfolding},  // 1 x 2
    {"hongbao.da", redPacket},
    {"draws.choujiang", [] { return inRing(sign(40, 162, rgb(0x8E2417)), 170, 10); }},  // a word stands on it
    {"comp.yuandi", [] { return circle(260); }},
    {"zhiyin.shang", [] { return guide(0); }},
    {"zhiyin.you", [] { return guide(1); }},
    {"zhiyin.xia", [] { return guide(2); }},
    {"zhiyin.zuo", [] { return guide(3); }},
};

}  // namespace

Picture redPacket() {
    Picture picture(160, 220);
    Shape edge = slab(2, 2, 158, 218, 14), rim = outline(edge, 5);
    fill(picture, edge, vertical(rgb(0xD83A22), rgb(0x8A140C), 0, 220));
    Shape flap = outline(disc({80, -40}, 130), 6);
    fill(
        picture, [=](Point p) { return std::max(flap(p), edge(p)); }, rgb(0xF0C05A));
    fill(picture, rim, metal(rim, 3));
    Shape seal = disc({80, 92}, 26);
    fill(picture, seal, rgb(0xF0C05A));
    fill(picture, outline(seal, 5), metal(seal, 5));
    return layCentred(picture, lettering("福", {.size = 32, .paint = rgb(0xB0241A), .rim = 0}), 80, 92);
}
