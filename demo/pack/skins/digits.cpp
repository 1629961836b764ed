// Sheets of characters for numbers that are drawn as pictures.
#include "skins/Skins.h"

namespace {

const Paint golden = vertical(rgb(0xFFF6C8), rgb(0xF09A1E), .15f, .85f),
            red = vertical(rgb(0xFFD0A0), rgb(0xE0200E), .15f, .85f);

Picture column(std::string_view characters, int width, int height, const Paint& paint) {
    return sheet(characters, 1, width, height, {.size = static_cast<float>(height) * .86f, .paint = paint, .rim = 2});
}

// Rays behind a heavy blow.
Picture burst(Colour colour) {
    return Picture(220, 80).each([&](int x, int y, Colour) {
        float across = static_cast<float>(x - 110) / 110, down = static_cast<float>(y - 40) / 40;
        float away = std::hypot(across, down), rays = noise(std::atan2(down, across) * 7, 0, 17);
        return colour * std::clamp(.65f - away * (.7f + .25f * rays), 0.f, .45f);
    });
}

// White ones take the colour that the game gives them.
const Skins digits{
    {"comp.baoji",
     [] {
         return sheet(
             "闪避暴击斩杀抵挡威慑力率道术攻经验值魔法防御内功生命物理幸运命中诅咒格挡神圣佑韧性声望压制怪职业抗+-"
             "         0123456789%.",
             12, 32, 36, {.size = 24, .paint = rgb(0xFFFFFF), .rim = 3});
     }},
    {"comp.baojishuzi",
     [] { return sheet("0123456789", 10, 34, 46, {.size = 44, .paint = golden, .rim = 3, .bold = .07f}); }},
    {"comp.zhanshashuzi",
     [] { return sheet("0123456789", 10, 34, 46, {.size = 44, .paint = red, .rim = 3, .bold = .07f}); }},
    {"comp.baojiditu", [] { return burst(rgb(0xE0641A)); }},
    {"comp.baojiditu_yx", [] { return burst(rgb(0xF0C030)); }},
    {"comp.zhanshaditu", [] { return burst(rgb(0xC01414)); }},
    {"comp.num.clip_shuzi", [] { return column("0123456789%", 22, 32, golden); }},  // 1 x 11
    {"yongzhezhilu.clip_jz", [] { return column("0123456789x", 20, 24, golden); }},
};

}  // namespace
