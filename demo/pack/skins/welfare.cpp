// Gifts for coming back: what each day brings, and the chests of a busy day.
#include "skins/Skins.h"

namespace {

constexpr int gifts[] = {64, 65, 76, 98, 75, 88, 99};  // of Flare's icons, by the day

// One below the other.
Picture giftsOfDays(int size) {
    Picture all(size, size * static_cast<int>(std::size(gifts)));
    int y = size / 2;
    for (int icon : gifts) {
        layCentred(all, itemIcon(icon, std::min(size * 7 / 8, 96)), size / 2, y);
        y += size;
    }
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

// What an account can be bound to.
Picture phone() {
    Picture picture(116, 184);
    Shape body = slab(2, 2, 114, 182, 18), rim = outline(body, 6), screen = slab(14, 24, 102, 148, 4);
    fill(picture, body, rgb(0x1C1814));
    fill(picture, rim, metal(rim, 3));
    fill(picture, screen, vertical(rgb(0x4A86C8), rgb(0x14284A), 24, 148));
    fill(picture, joined(slab(44, 12, 72, 16, 2), disc({58, 164}, 8)), rgb(0x8A6A3A));
    return layCentred(picture, largeArm(Arm::Shield, 84), 58, 86);
}

const Skins welfare{
    {"fuli.shouji", phone},
    {"qifu.jinbi", [] { return itemIcon(88, 130); }},
    {"qifu.jingyan", [] { return itemIcon(514, 130); }},
    {"fuli.clip_qiri", [] { return giftsOfDays(160); }},
    {"fuli.clip_libao", [] { return giftsOfDays(48); }},
    {"huoyue.clip_xiangzi",
     [] {
         return strips({chest(false, false, false), chest(false, false, true), chest(false, true, true),
                        chest(true, false, false), chest(true, false, true)});
     }},
    {"baozang.guang", [] { return shine(rgb(0xD89A2E)); }},
    {"huodong.clip_baoxiang",
     [] {
         return strips({chest(false, false, false), chest(true, false, false)});
     }},
};

}  // namespace
