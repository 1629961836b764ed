// Gifts for coming back: what each day brings, and the chests of a busy day.
#include "skins/Skins.h"

namespace {

constexpr int gifts[] = {64, 65, 76, 98, 75, 88, 99};  // of Flare's icons, by the day

// One below the other.
Picture giftsOfDays(int size) {
    Picture all(size, size * static_cast<int>(std::size(gifts)));
    int y = size / 2;
    for (int icon : gifts) layCentred(all, itemIcon(icon, std::min(size * 7 / 8, 96)), size / 2, y), y += size;
    return all;
}

Picture chest(bool isOpen, bool isDue, bool isChosen) {
    constexpr int side = 80;
    Picture picture(side, side);
    if (isDue)
        fill(picture, disc({40, 40}, 39),
             [](Point, float depth) { return rgb(0xFFD34A, std::min(.7f, depth * .03f)); });
    if (isChosen) fill(picture, outline(slab(2, 2, 78, 78, 8), 2.5f), rgb(0xE0B050));
    Picture drawn = scaled(woodenChest(), 62, 52);
    if (isOpen) drawn.each([](int, int, Colour colour) { return mix(colour, rgb(0x14100C, colour[3]), .6f); });
    return layCentred(picture, drawn, 40, 40);
}

const Skins welfare{
    {"qifu.jinbi", [] { return itemIcon(88, 130); }},
    {"qifu.jingyan", [] { return itemIcon(514, 130); }},
    {"fuli.clip_qiri", [] { return giftsOfDays(160); }},
    {"fuli.clip_libao", [] { return giftsOfDays(48); }},
    {"huoyue.clip_xiangzi",
     [] {
         return strips({chest(false, false, false), chest(false, false, true), chest(false, true, true),
                        chest(true, false, false), chest(true, false, true)});
     }},
    {"huodong.clip_baoxiang",
     [] {
         return strips({chest(false, false, false), chest(true, false, false)});
     }},
};

}  // namespace
