// Grades of duellists, and how a duel ended.
#include "figures/clothes.h"
#include "figures/Model.h"
#include "skins/Skins.h"

namespace {

struct Grade {
    const char *skin, *name;
    uint32_t colour;
};
constexpr Grade grades[] = {{"img_qt", "青铜", 0xB8743A},
                            {"img_by", "白银", 0xB4C2CE},
                            {"img_bj", "白金", 0x6AD0B4},
                            {"img_zs", "钻石", 0x5A9CF4},
                            {"img_wz", "王者", 0xF2A828}};

// A shield, which gets a star for each grade; the last one wears a crown.
Picture emblem(int grade, int height) {
    constexpr float width = 190, full = 222;
    Picture picture(static_cast<int>(width), static_cast<int>(full));
    Colour colour = rgb(grades[grade].colour);
    Shape shield = polygon(
        {{22, 44}, {60, 52}, {95, 34}, {130, 52}, {168, 44}, {164, 124}, {142, 172}, {95, 212}, {48, 172}, {26, 124}});
    fill(picture, shield, metal(shield, 16, colour));
    Shape field = grown(shield, -15);
    fill(picture, field, vertical(mix(colour, rgb(0x2A1C14), .35f), mix(colour, rgb(0x140C0A), .75f), 50, 200));
    fill(picture, outline(field, 2), mix(colour, rgb(0xFFFFFF), .5f));
    for (int i = 0; i <= grade; ++i) {
        Point at{95 + (static_cast<float>(i) - static_cast<float>(grade) / 2) * 25,
                 92 + static_cast<float>(std::abs(2 * i - grade)) * 4};
        fill(picture, star(at, 13), vertical(rgb(0xFFFBE0), rgb(0xF0B030), at.y - 13, at.y + 13));
    }
    for (float side : {-1.f, 1.f}) {  // crossed swords
        Shape blade = stroke({{95 - side * 34, 182}, {95 + side * 36, 112}}, 7);
        fill(picture, blade, metal(blade, 3, rgb(0xD8DEE4)));
        Shape hilt = stroke({{95 - side * 30, 162}, {95 - side * 14, 178}}, 5);
        fill(picture, hilt, metal(hilt, 2, gold));
    }
    if (grade == 4) {
        Shape crown = polygon({{52, 8}, {74, 26}, {95, 2}, {116, 26}, {138, 8}, {130, 46}, {60, 46}});
        fill(picture, crown, metal(crown, 6, rgb(0xF8C848)));
    }
    rimmed(picture, 2);
    return height == picture.height ? picture : scaled(picture, static_cast<double>(height) / full);
}
Picture emblems(int height) {
    Picture first = emblem(0, height), all(first.width, first.height * 5);
    for (int i = 0; i < 5; ++i) all.lay(emblem(i, height), 0, i * first.height);
    return all;
}

Picture nameOf(const Grade& grade) {
    Picture picture(200, 60);
    picture.each([&](int x, int, Colour) {
        return rgb(grade.colour, .4f) * std::max(0.f, 1 - std::abs(static_cast<float>(x - 100)) / 100);
    });
    Paint paint = vertical(rgb(0xFFFFFF), rgb(grade.colour), .15f, .85f);
    return layCentred(picture, lettering(grade.name, {.size = 40, .paint = paint, .rim = 3, .bold = .05f}), 100, 30);
}

Picture verdicts() {
    constexpr std::pair<const char*, uint32_t> all[] = {{"胜利", 0xFFB43A}, {"平局", 0x7AB8E8}, {"失败", 0xF0402A}};
    Picture picture(280, 210);
    for (int i = 0; i < 3; ++i) {
        Paint paint = vertical(rgb(0xFFFBE0), rgb(all[i].second), .15f, .85f);
        layCentred(picture, lettering(all[i].first, {.size = 56, .paint = paint, .rim = 3, .bold = .06f}), 140,
                   35 + 70 * i);
    }
    return picture;
}

Picture coin() {
    Picture picture(32, 32);
    Shape edge = disc({16, 16}, 14);
    fill(picture, edge, metal(edge, 5, rgb(0xE85A3A)));
    fill(picture, star({16, 16}, 9), vertical(rgb(0xFFFBE0), rgb(0xF0B030), 7, 25));
    return rimmed(picture, 1);
}

// Who isn't known yet: a knight in the dark, where he would stand in a circle.
Picture silhouette() {
    constexpr int circle = 260, ground = 208;
    Figure::Look look = dressed(*std::ranges::find(outfits, std::string_view("plate"), &Outfit::name), false);
    look.layers.emplace_back("avatar/male/longsword");
    look.scale *= Model::closeUp;
    look.shadow = 0;
    Figure knight(look);
    const Sprite& shown = knight.frame("stance", 0, Pose::ofPeople.directions[0]);
    Picture picture(circle, circle);
    picture.lay(shown.picture, circle / 2 - shown.x, ground - shown.y);
    picture.each([](int, int, Colour pixel) { return mix(rgb(0x14100E) * pixel[3], pixel, .16f); });
    return rimmed(picture, 2, rgb(0x8A6A3A));
}

const Skins duels{
    {"saiji.heiying", silhouette},
    {"kuafu.1v1.bi", coin},
    {"kuafu.1v1.clip_dw", [] { return emblems(50); }},
    {"kuafu.1v1.clip_dw_da", [] { return emblems(222); }},
    {"kuafu.1v1.clip_jiesuan", verdicts},
    {"kuafu.1v1.zanwu", [] { return lettering("暂无排名", {.size = 34}); }},
};
const bool named = [] {
    for (const Grade& grade : grades)
        Skins::all().push_back({std::string("kuafu.1v1.dw.") + grade.skin, [&grade] { return nameOf(grade); }});
    return true;
}();

}  // namespace
