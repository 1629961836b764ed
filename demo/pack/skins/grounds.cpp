// Backgrounds and small signs that many windows use.
#include "skins/Skins.h"

namespace {

// Backgrounds for the rows of a list, one below the other in these colours.
Picture rowBackgrounds(std::initializer_list<uint32_t> colours) {
    constexpr int size = 64;
    Picture column(size, size * static_cast<int>(colours.size()));
    int top = 0;
    for (uint32_t colour : colours) {
        Picture row(size, size);
        Shape edge = roundedBox(0, 0, size, size, 6);
        fill(row, edge, gradient(mix(rgb(colour), rgb(0x15120F), .55f), mix(rgb(colour), rgb(0x15120F), .8f), 0, size));
        fill(row, outline(edge, 2), mix(rgb(colour), rgb(0xB08A48), .5f));
        column.draw(row, 0, top);
        top += size;
    }
    return column;
}

// A plus in an empty slot, into which the player can put something.
Picture plusSign() {
    Picture picture(64, 64);
    fill(picture, joined(roundedBox(8, 27, 56, 37, 4), roundedBox(27, 8, 37, 56, 4)),
         gradient(rgb(0xFFF1C8), rgb(0xC8924A), 8, 56));
    return withRim(picture, 1.5f);
}

// The arrow beside a group of entries: to the right while the group is closed, then down.
Picture groupArrow() {
    Picture states(20, 40);
    Paint light = gradient(rgb(0xFFF1C8), rgb(0xE8A23C), 0, 40);
    fill(states, polygon({{5, 3}, {16, 10}, {5, 17}}), light);
    return fill(states, polygon({{3, 25}, {17, 25}, {10, 36}}), light);
}

// An arrow at the lower end of a list that can be scrolled further. The second state, for the end of the list, is
// empty.
Picture moreBelow() {
    Picture picture(40, 44);
    fill(picture, stroke({{8, 5}, {20, 16}, {32, 5}}, 5), gradient(rgb(0xFFF1C8), rgb(0xE8A23C), 4, 18));
    return withRim(picture, 1.5f);
}

// The arrow that leads a new player to the next button. `direction` is 0 for up, then clockwise.
Picture guide(int direction) {
    constexpr float size = 40;
    std::vector<Point> corners{{20, 3}, {37, 22}, {27, 22}, {27, 37}, {13, 37}, {13, 22}, {3, 22}};
    for (Point& corner : corners)
        for (int i = 0; i < direction; ++i) corner = {size - corner.y, corner.x};  // a quarter turn
    Picture picture(static_cast<int>(size), static_cast<int>(size));
    return withRim(fill(picture, polygon(corners), gradient(rgb(0xFFF0A0), rgb(0xF08A1C), 0, size)), 2);
}

// The magic circle behind a figure in a window: three rings, and stars between them.
Picture magicCircle(int size) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    picture.mapPixels([&](int x, int y, Colour) {
        float distance = std::hypot(static_cast<float>(x) - half, static_cast<float>(y) - half) / half;
        return rgb(0x7FA0BE) * std::max(0.f, .5f - .5f * distance);  // blue, so that faces stand out from it
    });
    for (float radius : {.96f, .88f, .5f})
        fill(picture, outline(disc({half, half}, half * radius), 2), rgb(0xD9AE5E, .5f));
    for (int i = 0; i < 12; ++i) {
        float angle = static_cast<float>(i) * .5236f;
        Point centre{half + std::cos(angle) * half * .7f, half + std::sin(angle) * half * .7f};
        fill(picture, star(centre, half * .1f, i % 2 ? 4 : 6), rgb(0xD9AE5E, .45f));
    }
    return picture;
}

// The layouts stretch the backgrounds, except for 12 pixels on each side.
const Skins grounds{
    {"comp.clip_diwen",
     [] {
         return rowBackgrounds({0x3A322A, 0x5A4B3A});
     }},                  // every other row of a list; 1 x 2
    {"comp.clip_pinzhi",  // by quality, from 1 on
     [] {
         return rowBackgrounds({0x55E714, 0x0DECFC, 0xF40AFD, 0xFD820A, 0xEA4897, 0xFF2A1A, 0xFF2A1A});
     }},
    {"comp.btn_tianjia", plusSign},
    {"comp.xiala", moreBelow},          // 1 x 2
    {"comp.clip_zhankai", groupArrow},  // 1 x 2
    {"hongbao.da", redPacket},
    {"draws.choujiang",
     [] { return framedByRing(skillIcon(40, 162, rgb(0x8E2417)), 170, 10); }},  // the client writes a word on it
    {"comp.yuandi", [] { return magicCircle(260); }},
    {"zhiyin.shang", [] { return guide(0); }},
    {"zhiyin.you", [] { return guide(1); }},
    {"zhiyin.xia", [] { return guide(2); }},
    {"zhiyin.zuo", [] { return guide(3); }},
};

}  // namespace

Picture redPacket() {
    Picture picture(160, 220);
    Shape paper = roundedBox(2, 2, 158, 218, 14), rim = outline(paper, 5);
    fill(picture, paper, gradient(rgb(0xD83A22), rgb(0x8A140C), 0, 220));
    Shape flap = outline(disc({80, -40}, 130), 6);
    Shape flapOnPaper = [=](Point p) { return std::max(flap(p), paper(p)); };
    fill(picture, flapOnPaper, rgb(0xF0C05A));
    fill(picture, rim, metal(rim, 3));
    Shape seal = disc({80, 92}, 26);
    fill(picture, seal, rgb(0xF0C05A));
    fill(picture, outline(seal, 5), metal(seal, 5));
    return drawCentred(picture, lettering("福", {.size = 32, .paint = rgb(0xB0241A), .rim = 0}), 80, 92);
}
