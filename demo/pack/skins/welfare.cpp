// Pictures for gifts to players who log in every day, and the chests for their activity.
#include "skins/Skins.h"

namespace {

constexpr int gifts[] = {64, 65, 76, 98, 75, 88, 99};  // the icon of the gift for each of the seven days

// The gifts of all days, one below the other.
Picture giftsOfDays(int size) {
    constexpr int largestIcon = 96;
    Picture column(size, size * static_cast<int>(std::size(gifts)));
    int y = size / 2;
    for (int icon : gifts) {
        drawCentred(column, itemIcon(icon, std::min(size * 7 / 8, largestIcon)), size / 2, y);
        y += size;
    }
    return column;
}

// A chest that the player opens when he has been active enough. It is dark once it is empty, and shines while it can be
// opened. The selected chest has a frame.
Picture chest(bool isEmpty, bool canBeOpened, bool isSelected) {
    constexpr int side = 80;
    Picture picture(side, side);
    if (canBeOpened) {
        auto glow = [](Point, float depth) { return rgb(0xFFD34A, std::min(.7f, depth * .03f)); };
        fill(picture, disc({40, 40}, 39), glow);
    }
    if (isSelected) fill(picture, outline(roundedBox(2, 2, 78, 78, 8), 2.5f), rgb(0xE0B050));
    Picture wood = scaled(woodenChest(), 62, 52);
    if (isEmpty) wood.mapPixels([](int, int, Colour colour) { return mix(colour, rgb(0x14100C, colour[3]), .6f); });
    return drawCentred(picture, wood, 40, 40);
}

// A phone with a shield, for the reward when the player binds his account to his phone number.
Picture phone() {
    Picture picture(116, 184);
    Shape body = roundedBox(2, 2, 114, 182, 18), rim = outline(body, 6), screen = roundedBox(14, 24, 102, 148, 4);
    fill(picture, body, rgb(0x1C1814));
    fill(picture, rim, metal(rim, 3));
    fill(picture, screen, gradient(rgb(0x4A86C8), rgb(0x14284A), 24, 148));
    fill(picture, joined(roundedBox(44, 12, 72, 16, 2), disc({58, 164}, 8)), rgb(0x8A6A3A));
    return drawCentred(picture, largeArm(Arm::Shield, 84), 58, 86);
}

const Skins welfare{
    {"fuli.shouji", phone},
    {"qifu.jinbi", [] { return itemIcon(88, 130); }},
    {"qifu.jingyan", [] { return itemIcon(514, 130); }},
    {"fuli.clip_qiri", [] { return giftsOfDays(160); }},
    {"fuli.clip_libao", [] { return giftsOfDays(48); }},
    {"huoyue.clip_xiangzi",
     [] {
         return stacked({chest(false, false, false), chest(false, false, true), chest(false, true, true),
                         chest(true, false, false), chest(true, false, true)});
     }},
    {"baozang.guang", [] { return raysBehind(rgb(0xD89A2E)); }},
    {"huodong.clip_baoxiang",
     [] {
         return stacked({chest(false, false, false), chest(true, false, false)});
     }},
};

}  // namespace
