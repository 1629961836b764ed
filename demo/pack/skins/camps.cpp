// The two sides of a battle: the red camp of the bird, and the blue camp of the dragon.
#include "skins/Skins.h"

namespace {

const Colour bird = rgb(0xF05A2A), dragon = rgb(0x4AB0F0), grey = rgb(0xB0A8A0);

Paint shining(Colour colour) { return gradient(rgb(0xFFFBE0), colour, .15f, .85f); }

// The characters for the points of a camp: digits, and the word for "points".
Picture pointCharacters(Colour colour) {
    return characterSheet("0123456789分", 1, 22, 32, {.size = 27, .paint = shining(colour), .rim = 2});
}
// The name of a camp on a stripe of its colour, which fades out to both sides.
Picture banner(const char* name, Colour colour) {
    Picture picture(200, 90);
    picture.mapPixels([&](int x, int, Colour) {
        return colour * (.55f * std::max(0.f, 1 - std::abs(static_cast<float>(x - 100)) / 100));
    });
    return drawCentred(picture, lettering(name, {.size = 56, .paint = shining(colour), .rim = 3, .bold = .06f}), 100,
                       45);
}
// Several texts, one below the other. The client shows one of them.
Picture lines(std::initializer_list<std::pair<const char*, Colour>> texts) {
    constexpr int width = 200, height = 50;
    Picture picture(width, height * static_cast<int>(texts.size()));
    int y = height / 2;
    for (auto [text, colour] : texts) {
        drawCentred(picture, lettering(text, {.size = 36, .paint = shining(colour), .rim = 3}), width / 2, y);
        y += height;
    }
    return picture;
}

const Skins camps{
    {"pelmar.zhuque", [] { return pointCharacters(bird); }},
    {"pelmar.qinglong", [] { return pointCharacters(dragon); }},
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
