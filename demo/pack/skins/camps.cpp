// The two camps of a battle: the red bird and the green dragon.
#include "skins/Skins.h"

namespace {

const Colour bird = rgb(0xF05A2A), dragon = rgb(0x4AB0F0), grey = rgb(0xB0A8A0);

Paint shining(Colour colour) { return vertical(rgb(0xFFFBE0), colour, .15f, .85f); }

Picture points(Colour colour) {
    return sheet("0123456789分", 1, 22, 32, {.size = 27, .paint = shining(colour), .rim = 2});
}
Picture banner(const char* name, Colour colour) {
    Picture picture(200, 90);
    picture.each([&](int x, int, Colour) {
        return colour * (.55f * std::max(0.f, 1 - std::abs(static_cast<float>(x - 100)) / 100));
    });
    return layCentred(picture, lettering(name, {.size = 56, .paint = shining(colour), .rim = 3, .bold = .06f}), 100,
                      45);
}
// One below the other.
Picture lines(std::initializer_list<std::pair<const char*, Colour>> all) {
    constexpr int width = 200, height = 50;
    Picture picture(width, height * static_cast<int>(all.size()));
    int y = height / 2;
    for (auto [text, colour] : all) {
        layCentred(picture, lettering(text, {.size = 36, .paint = shining(colour), .rim = 3}), width / 2, y);
        y += height;
    }
    return picture;
}

const Skins camps{
    {"pelmar.zhuque", [] { return points(bird); }},
    {"pelmar.qinglong", [] { return points(dragon); }},
    {"pelmar.zy1", [] { return banner("朱雀", bird); }},
    {"pelmar.zy2", [] { return banner("青龙", dragon); }},
    {"pelmar.sl",
     [] {
         return lines({{"朱雀", bird}, {"青龙", dragon}});
     }},  // 1 x 2
    {"pelmar.suoyouquan",
     [] {
         return lines({{"夺得宝藏", rgb(0xFFB43A)}, {"不分胜负", dragon}, {"夺走宝藏", grey}});
     }},  // 1 x 3
};

}  // namespace
