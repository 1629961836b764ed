// Places in rankings.
#include "skins/Skins.h"

namespace {

constexpr uint32_t metals[] = {0xF0B428, 0xB8C4D0, 0xC07A3A};  // gold, silver and bronze

// 1 x 3
Picture medals() {
    constexpr int size = 44;
    Picture all(size, size * 3);
    for (int place = 0; place < 3; ++place) {
        Picture medal(size, size);
        Colour metal = rgb(metals[place]);
        fill(medal, disc({22, 22}, 20),
             vertical(mix(metal, rgb(0xFFFFFF), .5f), mix(metal, rgb(0x000000), .25f), 2, 42));
        fill(medal, outline(disc({22, 22}, 20), 3), mix(metal, rgb(0x000000), .45f));
        layCentred(medal, lettering(std::to_string(place + 1), {.size = 25, .rim = 2, .bold = .07f}), 22, 22);
        all.lay(medal, 0, place * size);
    }
    return all;
}

// For the best three
Picture crowns() {
    Picture all(30, 22 * 3);
    Shape shape = polygon({{2, 4}, {9, 11}, {15, 1}, {21, 11}, {28, 4}, {25, 20}, {5, 20}});
    for (int place = 0; place < 3; ++place) {
        Picture crown(30, 22);
        Colour metal = rgb(metals[place]);
        fill(crown, shape, vertical(mix(metal, rgb(0xFFFFFF), .5f), mix(metal, rgb(0x000000), .2f), 0, 22));
        all.lay(fill(crown, outline(shape, 1.5f), mix(metal, rgb(0x000000), .6f)), 0, place * 22);
    }
    return all;
}

// Folded and unfolded; 1 x 2
Picture folds() {
    Picture all(26, 52);
    fill(all, polygon({{8, 3}, {20, 13}, {8, 23}}), rgb(0xD8B36A));
    return fill(all, polygon({{3, 33}, {23, 33}, {13, 46}}), rgb(0xFFE2A0));
}

Picture verdict(const char* text, uint32_t colour) {
    Picture picture(200, 90);
    Picture words = lettering(
        text, {.size = 56, .paint = vertical(rgb(0xFFFBE0), rgb(colour), .15f, .85f), .rim = 3, .bold = .06f});
    return layCentred(picture, words, 100, 45);
}

const Skins team{
    {"tuandui.clip_jiantou", folds},
    {"tuandui.chenggong", [] { return verdict("胜利", 0xFFB43A); }},
    {"tuandui.shibai", [] { return verdict("失败", 0xF0402A); }},
};

const Skins rankings{{"paihang.clip_mingci", medals}, {"paihang.huangguan", crowns}};

}  // namespace
