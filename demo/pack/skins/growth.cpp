// Pictures for the windows in which a character becomes stronger: rebirths, constellations, talents and infused stones.
#include "skins/Skins.h"

namespace {

const Colour azure = rgb(0x3A8CFF), amber = rgb(0xFFB43A), violet = rgb(0xB060FF);

// The names of stages, one below the other. The client shows one of them.
Picture stages(std::initializer_list<const char*> names, int width, float size) {
    constexpr int height = 40;
    Picture column(width, height * static_cast<int>(names.size()));
    int y = height / 2;
    for (const char* name : names) {
        Lettering style{.size = size, .paint = gradient(rgb(0xFFFBE0), amber, .15f, .85f), .rim = 2.5f, .bold = .06f};
        drawCentred(column, lettering(name, style), width / 2, y);
        y += height;
    }
    return column;
}

// The middle of the wheel in the window of rebirths. It lies on the pieces of the rim, and covers all but their outer
// edge.
Picture plateOfWheel(int size) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    fill(picture, disc({half, half}, half - 8),
         [half](Point, float depth) { return mix(rgb(0x18130F), rgb(0x4A3520), std::min(1.f, depth / half)); });
    Shape rim = outline(disc({half, half}, half - 8), 4);
    return fill(picture, rim, metal(rim, 2, rgb(0xC8924A)));
}

// A piece of the wheel's rim, between two of its six points. Piece 1 begins at the top, the others follow clockwise.
Picture rimOfWheel(int piece) {
    constexpr float half = 180, radius = 165, sixth = 1.0471976f;  // a sixth of a full circle, in radians
    constexpr float gap = .24f;                                    // room for the point at each end
    constexpr int sections = 12;
    std::vector<Point> path;
    for (int i = 0; i <= sections; ++i) {
        float angle =
            sixth * static_cast<float>(piece - 1) + gap + (sixth - 2 * gap) * static_cast<float>(i) / sections;
        path.push_back({half + radius * std::sin(angle), half - radius * std::cos(angle)});
    }
    Picture picture(360, 360);
    Shape bar = stroke(path, 12);
    fill(picture, bar, metal(bar, 4, rgb(0xFFB43A)));
    return withRim(picture, 1.5f);
}
const Skins rims("zhuansheng.xian_#", 1, 6, rimOfWheel);

// A point between two stages: dark until the player reaches it, then lit from within.
Picture point(int size, Colour colour, bool isLit) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    Shape ball = disc({half, half}, half - 5), rim = outline(ball, 3);
    Colour deep = mix(colour, rgb(0x100C0A), isLit ? .2f : .72f);
    fill(picture, ball, [=](Point p, float depth) {
        float shine = std::max(0.f, 1 - std::hypot(p.x - half * .75f, p.y - half * .65f) / half);
        return mix(deep, isLit ? rgb(0xFFFFFF) : colour, shine * shine + (isLit ? .012f : 0.f) * depth);
    });
    return fill(picture, rim, metal(rim, 2, isLit ? rgb(0xFFE08A) : rgb(0x8E7B5C)));
}

// The light between two points that the player has reached.
Picture beam() {
    return Picture(64, 10).mapPixels([](int, int y, Colour) {
        float distance = std::abs(static_cast<float>(y) - 4.5f);
        return mix(azure, rgb(0xFFFFFF), std::max(0.f, .8f - distance * .3f)) * std::exp(-distance * distance * .12f);
    });
}

// A constellation in the night sky. Its stars are connected by lines.
Picture constellation(Colour colour, const std::vector<Point>& stars) {
    constexpr int width = 440, height = 300;
    Picture picture(width, height);
    picture.mapPixels([&](int x, int y, Colour) {
        float offsetX = static_cast<float>(x) / width * 2 - 1, offsetY = static_cast<float>(y) / height * 2 - 1;
        float cloud = .5f + .5f * noise(offsetX * 3, offsetY * 3, 17);
        float toEdge = std::max(0.f, 1 - std::hypot(offsetX, offsetY));
        return mix(rgb(0x0A1026), colour, .35f * cloud) * std::min(1.f, toEdge * 2.2f);
    });
    fill(picture, stroke(stars, 2), mix(colour, rgb(0xFFFFFF), .4f) * .7f);
    for (size_t i = 0; i < stars.size(); ++i) {
        bool isBright = i % 3 == 0;
        float size = isBright ? 15 : 9;
        Paint glow = [&](Point, float depth) { return colour * std::min(1.f, depth / size * .6f); };
        fill(picture, disc(stars[i], size * 1.3f), glow);
        fill(picture, star(stars[i], size, 4, .3f), rgb(0xFFFFFF));
    }
    return picture;
}

// The colours of infused stones by their quality. The lowest one is 3. The names of the stones have the same colours.
constexpr int lowestQuality = 3;
constexpr std::array stoneColours{rgb(0xF40AFD), rgb(0xFD820A), rgb(0xEA4897), rgb(0xFF2A1A)};

// A cut stone in the colour of its quality.
Picture gem(int quality) {
    Colour colour = stoneColours[static_cast<size_t>(quality - lowestQuality)];
    Picture picture(26, 26);
    Shape cut = polygon({{7, 3}, {19, 3}, {24, 10}, {13, 24}, {2, 10}});
    fill(picture, cut, metal(cut, 8, colour));
    fill(picture, polygon({{8, 5}, {18, 5}, {13, 12}}), mix(colour, rgb(0xFFFFFF), .6f));
    return withRim(picture, 1.5f);
}
const Skins gems("shengling.xing_#", 3, 6, gem);

// The sign of a spirit stone.
Picture spirit() {
    Picture picture(26, 26);
    Shape shape = star({13, 13}, 12, 4, .4f);
    return withRim(fill(picture, shape, metal(shape, 6, rgb(0x34BFFE))), 1.2f);
}
// The frame around a slot for stones. It grows thicker and redder with its step, from 1 to 10.
Picture slotFrame(int step) {
    Colour colour = mix(rgb(0x4AC8F0), rgb(0xFF5A2A), static_cast<float>(step - 1) / 9);
    Picture picture(70, 70);
    Shape rim = outline(roundedBox(2, 2, 68, 68, 8), 2 + .4f * static_cast<float>(step));
    return fill(picture, rim, metal(rim, 2, colour));
}
template <int icon> Picture equipment() { return itemIcon(icon, 58); }
// The names of the four qualities of stones, one below the other.
Picture namesOfQualities() {
    constexpr int width = 200, height = 34;
    constexpr std::array names{"精良灵石", "史诗灵石", "传说灵石", "神话灵石"};
    Picture column(width, height * static_cast<int>(names.size()));
    int y = height / 2;
    for (size_t i = 0; i < names.size(); ++i) {
        Colour colour = mix(stoneColours[i], rgb(0xFFFFFF), .35f);
        drawCentred(column, lettering(names[i], {.size = 24, .paint = colour, .rim = 2}), width / 2, y);
        y += height;
    }
    return column;
}
const Skins spirits{{"shengling.xing_2", spirit}, {"shengling.clip_lingshi", namesOfQualities}};
const Skins slotFrames("shengling.gezi#", 1, 10, slotFrame);
const Skins slots{{"shengling.zb_wq", equipment<99>},  {"shengling.zb_yf", equipment<161>},
                  {"shengling.zb_tk", equipment<160>}, {"shengling.zb_jz", equipment<200>},
                  {"shengling.zb_sz", equipment<162>}, {"shengling.zb_xl", equipment<212>},
                  {"shengling.zb_yd", equipment<208>}, {"shengling.zb_xz", equipment<164>}};

const Skins growth{
    {"xingchen.xc1",
     [] {
         return constellation(azure, {{70, 210}, {120, 150}, {180, 170}, {230, 120}, {290, 140}, {330, 90}, {370, 60}});
     }},
    {"xingchen.xc2",
     [] {
         return constellation(rgb(0xD8E0F0),
                              {{90, 80}, {150, 110}, {140, 180}, {220, 220}, {290, 190}, {350, 210}, {330, 120}});
     }},
    {"xingchen.xc3",
     [] {
         return constellation(
             rgb(0x3CC08A),
             {{100, 150}, {160, 80}, {250, 70}, {330, 110}, {320, 190}, {230, 230}, {150, 215}, {100, 150}});
     }},
    {"xingchen.xc4",
     [] {
         return constellation(
             rgb(0xF0562A),
             {{60, 90}, {140, 140}, {220, 110}, {300, 140}, {380, 90}, {300, 140}, {220, 230}, {140, 140}});
     }},
    {"xingchen.xc5",
     [] {
         return constellation(
             amber,
             {{80, 220}, {110, 140}, {190, 130}, {270, 140}, {330, 80}, {370, 110}, {330, 80}, {270, 140}, {300, 220}});
     }},
    {"zhuansheng.pan", [] { return plateOfWheel(328); }},
    {"zhuansheng.jie",
     [] {
         return stages({"凡尘", "仙途", "神境", "天阙", "混沌"}, 120, 30);
     }},  // 1 x 5
    {"juese.zhuansheng.210204001", [] { return itemIcon(82, 44); }},
    {"tianfu.ceng",
     [] {
         return stages({"第一层", "第二层", "第三层", "第四层", "第五层", "第六层"}, 160, 28);
     }},  // 1 x 6
    {"tianfu.tiao", beam},
    {"tianfu.dian", [] { return point(64, azure, false); }},
    {"tianfu.dianliang", [] { return point(64, azure, true); }},
    {"lunhui.dian", [] { return point(54, violet, true); }},
};

}  // namespace
