// Characters for numbers and words that are drawn as pictures, such as the damage of a hit.
#include "skins/Skins.h"

namespace {

const Paint golden = gradient(rgb(0xFFF6C8), rgb(0xF09A1E), .15f, .85f),
            red = gradient(rgb(0xFFD0A0), rgb(0xE0200E), .15f, .85f);

// Puts each character in a row of its own, in the order given: in "0123456789%" the percent sign
// is row 10. Letters take 86% of the cell height.
Picture column(std::string_view characters, int width, int height, const Paint& paint) {
    return characterSheet(characters, 1, width, height,
                          {.size = static_cast<float>(height) * .86f, .paint = paint, .rim = 2});
}

// Rays behind the number of a critical hit.
Picture burst(Colour colour) {
    constexpr int width = 220, height = 80;
    return Picture(width, height).mapPixels([&](int x, int y, Colour) {
        // Both offsets run from -1 to almost 1, so the glow becomes an ellipse that fits the wide
        // picture.
        float offsetX = static_cast<float>(x - width / 2) / (width / 2);
        float offsetY = static_cast<float>(y - height / 2) / (height / 2);
        // The noise depends only on the angle, so its value stays the same from the middle
        // outwards and forms rays.
        float distance = std::hypot(offsetX, offsetY), rays = noise(std::atan2(offsetY, offsetX) * 7, 0, 17);
        // The middle is capped at .45. Where `rays` is 0 the glow ends at a distance of about .93,
        // and where it is 1 at about .68.
        return colour * std::clamp(.65f - distance * (.7f + .25f * rays), 0.f, .45f);
    });
}

// The client colours the white characters itself.
const Skins digits{
    {"comp.baoji",
     [] {
         // The nine spaces fill up the fifth row of 12, so that the digits start a row of their
         // own: 51 + 9 = 60 characters precede the 0. A character added before them must replace a
         // space.
         return characterSheet(
             "闪避暴击斩杀抵挡威慑力率道术攻经验值魔法防御内功生命物理幸运命中诅咒格挡神圣佑韧性声望压制怪职业抗+-"
             "         0123456789%.",
             12, 32, 36, {.size = 24, .paint = rgb(0xFFFFFF), .rim = 3});
     }},
    {"comp.baojishuzi",
     [] { return characterSheet("0123456789", 10, 34, 46, {.size = 44, .paint = golden, .rim = 3, .bold = .07f}); }},
    {"comp.zhanshashuzi",
     [] { return characterSheet("0123456789", 10, 34, 46, {.size = 44, .paint = red, .rim = 3, .bold = .07f}); }},
    {"comp.baojiditu", [] { return burst(rgb(0xE0641A)); }},
    {"comp.baojiditu_yx", [] { return burst(rgb(0xF0C030)); }},
    {"comp.zhanshaditu", [] { return burst(rgb(0xC01414)); }},
    {"comp.num.clip_shuzi", [] { return column("0123456789%", 22, 32, golden); }},  // 1 x 11
    {"yongzhezhilu.clip_jz", [] { return column("0123456789x", 20, 24, golden); }},
};

}  // namespace
