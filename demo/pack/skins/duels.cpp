// The ranks of duellists, and the results of a duel.
#include "figures/clothes.h"
#include "figures/Model.h"
#include "skins/Skins.h"

namespace {

struct Rank {
    const char *skin, *name;
    uint32_t colour;
};
constexpr Rank ranks[] = {{"img_qt", "青铜", 0xB8743A},   // bronze
                          {"img_by", "白银", 0xB4C2CE},   // silver
                          {"img_bj", "白金", 0x6AD0B4},   // platinum
                          {"img_zs", "钻石", 0x5A9CF4},   // diamond
                          {"img_wz", "王者", 0xF2A828}};  // king
constexpr int rankCount = std::size(ranks);

constexpr float shieldWidth = 190, shieldHeight = 222;

// A row of stars on the shield, which is curved like a bow.
void drawStars(Picture& picture, int count) {
    for (int i = 0; i < count; ++i) {
        int fromMiddle = 2 * i - (count - 1);  // in half steps
        Point at{95 + (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * 25,
                 92 + static_cast<float>(std::abs(fromMiddle)) * 4};
        fill(picture, star(at, 13), gradient(rgb(0xFFFBE0), rgb(0xF0B030), at.y - 13, at.y + 13));
    }
}

void drawCrossedSwords(Picture& picture) {
    for (float side : {-1.f, 1.f}) {
        Shape blade = stroke({{95 - side * 34, 182}, {95 + side * 36, 112}}, 7);
        Shape hilt = stroke({{95 - side * 30, 162}, {95 - side * 14, 178}}, 5);
        fill(picture, blade, metal(blade, 3, rgb(0xD8DEE4)));
        fill(picture, hilt, metal(hilt, 2, gold));
    }
}

// The shield of a rank. The first rank has one star, each further rank one more, and the last rank also a crown.
Picture shieldOf(int rank, int height) {
    Picture picture(static_cast<int>(shieldWidth), static_cast<int>(shieldHeight));
    Colour colour = rgb(ranks[rank].colour);
    Shape shield = polygon(
        {{22, 44}, {60, 52}, {95, 34}, {130, 52}, {168, 44}, {164, 124}, {142, 172}, {95, 212}, {48, 172}, {26, 124}});
    Shape field = grown(shield, -15);
    fill(picture, shield, metal(shield, 16, colour));
    fill(picture, field, gradient(mix(colour, rgb(0x2A1C14), .35f), mix(colour, rgb(0x140C0A), .75f), 50, 200));
    fill(picture, outline(field, 2), mix(colour, rgb(0xFFFFFF), .5f));
    drawStars(picture, rank + 1);
    drawCrossedSwords(picture);
    if (rank == rankCount - 1) {
        Shape crown = polygon({{52, 8}, {74, 26}, {95, 2}, {116, 26}, {138, 8}, {130, 46}, {60, 46}});
        fill(picture, crown, metal(crown, 6, rgb(0xF8C848)));
    }
    return height == picture.height ? picture : scaled(picture, static_cast<double>(height) / shieldHeight);
}
// The shields of all ranks, one below the other.
Picture allShields(int height) {
    Picture first = shieldOf(0, height), shields(first.width, first.height * rankCount);
    for (int rank = 0; rank < rankCount; ++rank) shields.draw(shieldOf(rank, height), 0, rank * first.height);
    return shields;
}

// The name of a rank on a stripe of its colour, which fades out to both sides.
Picture nameOf(const Rank& rank) {
    Picture picture(200, 60);
    picture.mapPixels([&](int x, int, Colour) {
        return rgb(rank.colour, .4f) * std::max(0.f, 1 - std::abs(static_cast<float>(x - 100)) / 100);
    });
    Paint paint = gradient(rgb(0xFFFFFF), rgb(rank.colour), .15f, .85f);
    return drawCentred(picture, lettering(rank.name, {.size = 40, .paint = paint, .rim = 3, .bold = .05f}), 100, 30);
}

// The possible results of a duel, one below the other: victory, draw, defeat.
Picture results() {
    constexpr std::pair<const char*, uint32_t> texts[] = {{"胜利", 0xFFB43A}, {"平局", 0x7AB8E8}, {"失败", 0xF0402A}};
    constexpr int width = 280, height = 70;
    Picture picture(width, height * 3);
    int y = height / 2;
    for (auto [text, colour] : texts) {
        Paint paint = gradient(rgb(0xFFFBE0), rgb(colour), .15f, .85f);
        drawCentred(picture, lettering(text, {.size = 56, .paint = paint, .rim = 3, .bold = .06f}), width / 2, y);
        y += height;
    }
    return picture;
}

Picture coin() {
    Picture picture(32, 32);
    Shape edge = disc({16, 16}, 14);
    fill(picture, edge, metal(edge, 5, rgb(0xE85A3A)));
    fill(picture, star({16, 16}, 9), gradient(rgb(0xFFFBE0), rgb(0xF0B030), 7, 25));
    return withRim(picture, 1);
}

// A dark knight in place of an opponent who isn't known yet. He stands where windows show a figure on a circle.
Picture unknownOpponent() {
    constexpr int circleSize = 260, footY = 208;
    Figure::Look look = dressed(*std::ranges::find(outfits, std::string_view("plate"), &Outfit::name), false);
    look.layers.emplace_back("avatar/male/longsword");
    look.scale *= Model::closeUp;
    look.shadow = 0;
    Figure knight(look);
    const Sprite& standing = knight.frame("stance", 0, Pose::ofPeople.directions[0]);
    Picture picture(circleSize, circleSize);
    picture.draw(standing.picture, circleSize / 2 - standing.x, footY - standing.y);
    picture.mapPixels([](int, int, Colour pixel) { return mix(rgb(0x14100E) * pixel[3], pixel, .16f); });
    return withRim(picture, 2, rgb(0x8A6A3A));
}

const Skins duels{
    {"saiji.heiying", unknownOpponent},
    {"kuafu.1v1.bi", coin},
    {"kuafu.1v1.clip_dw", [] { return allShields(50); }},
    {"kuafu.1v1.clip_dw_da", [] { return allShields(222); }},
    {"kuafu.1v1.clip_jiesuan", results},
    {"kuafu.1v1.zanwu", [] { return lettering("暂无排名", {.size = 34}); }},
};
// Adds the names of all ranks to the skins, before main() begins.
const bool areNamesAdded = [] {
    for (const Rank& rank : ranks)
        Skins::all().push_back({std::string("kuafu.1v1.dw.") + rank.skin, [&rank] { return nameOf(rank); }});
    return true;
}();

}  // namespace
