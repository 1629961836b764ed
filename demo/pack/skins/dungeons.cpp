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

Picture crown() {
    Picture picture(30, 22);
    Shape shape = polygon({{2, 4}, {9, 11}, {15, 1}, {21, 11}, {28, 4}, {25, 20}, {5, 20}});
    fill(picture, shape, vertical(rgb(0xFFE98A), rgb(0xD08A1E), 0, 22));
    return fill(picture, outline(shape, 1.5f), rgb(0x6A3A0C));
}

const Skins rankings{{"paihang.clip_mingci", medals}, {"paihang.huangguan", crown}};

}  // namespace
