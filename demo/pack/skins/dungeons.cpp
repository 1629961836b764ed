// Pictures for rankings, and for the results of team dungeons.
#include "skins/Skins.h"

namespace {

constexpr uint32_t metals[] = {0xF0B428, 0xB8C4D0, 0xC07A3A};  // gold, silver and bronze

// Medals for the first three places, one below the other.
Picture medals() {
    constexpr int size = 44;
    Picture column(size, size * 3);
    const Shape coin = disc({size / 2, size / 2}, 20);
    for (int place = 0; place < 3; ++place) {
        Picture medal(size, size);
        Colour metal = rgb(metals[place]);
        fill(medal, coin, gradient(mix(metal, rgb(0xFFFFFF), .5f), mix(metal, rgb(0x000000), .25f), 2, 42));
        fill(medal, outline(coin, 3), mix(metal, rgb(0x000000), .45f));
        Picture number = lettering(std::to_string(place + 1), {.size = 25, .rim = 2, .bold = .07f});
        drawCentred(medal, number, size / 2, size / 2);
        column.draw(medal, 0, place * size);
    }
    return column;
}

// Crowns for the first three places, one below the other.
Picture crowns() {
    constexpr int width = 30, height = 22;
    Picture column(width, height * 3);
    Shape shape = polygon({{2, 4}, {9, 11}, {15, 1}, {21, 11}, {28, 4}, {25, 20}, {5, 20}});
    for (int place = 0; place < 3; ++place) {
        Picture crown(width, height);
        Colour metal = rgb(metals[place]);
        fill(crown, shape, gradient(mix(metal, rgb(0xFFFFFF), .5f), mix(metal, rgb(0x000000), .2f), 0, height));
        fill(crown, outline(shape, 1.5f), mix(metal, rgb(0x000000), .6f));
        column.draw(crown, 0, place * height);
    }
    return column;
}

// The arrow beside an entry whose details can be shown: to the right while they are hidden, then down; 1 x 2.
Picture detailsArrow() {
    Picture states(26, 52);
    fill(states, polygon({{8, 3}, {20, 13}, {8, 23}}), rgb(0xD8B36A));
    return fill(states, polygon({{3, 33}, {23, 33}, {13, 46}}), rgb(0xFFE2A0));
}

Picture result(const char* text, uint32_t colour) {
    Picture picture(200, 90);
    Picture words = lettering(
        text, {.size = 56, .paint = gradient(rgb(0xFFFBE0), rgb(colour), .15f, .85f), .rim = 3, .bold = .06f});
    return drawCentred(picture, words, 100, 45);
}

const Skins team{
    {"tuandui.clip_jiantou", detailsArrow},
    {"tuandui.chenggong", [] { return result("胜利", 0xFFB43A); }},  // victory
    {"tuandui.shibai", [] { return result("失败", 0xF0402A); }},     // defeat
};

const Skins rankings{{"paihang.clip_mingci", medals}, {"paihang.huangguan", crowns}};

}  // namespace
