// Sheets of characters for numbers that are pictures, and the small signs beside texts.
#include "skins/Skins.h"

namespace {

Picture level(const char* characters, Colour colour = rgb(0xFFD24A)) {
    Lettering style{.size = 30, .paint = vertical(rgb(0xFFFFFF), colour, .2f, .8f), .rim = 3};
    return sheet(characters, 1, 38, 40, style);
}

Picture power() {
    Lettering style{.size = 36, .paint = vertical(rgb(0xFFF6C0), rgb(0xF0881C), .2f, .85f), .rim = 3, .bold = .08f};
    return sheet("0123456789", 1, 28, 44, style);
}

// A triangle that points up or down, or to the right.
Picture change(bool up, Colour colour) {
    Picture picture(18, 18);
    fill(picture, up ? polygon({{9, 2}, {16, 15}, {2, 15}}) : polygon({{9, 16}, {16, 3}, {2, 3}}), colour);
    return rimmed(picture, 1);
}

Picture becomes() {
    Picture picture(22, 18);
    fill(picture, joined(slab(2, 7, 12, 11), polygon({{11, 2}, {20, 9}, {11, 16}})), rgb(0x55E714));
    return rimmed(picture, 1);
}

Picture bullet() {
    Picture picture(18, 18);
    Shape shape = polygon({{9, 2}, {16, 9}, {9, 16}, {2, 9}});
    return rimmed(fill(picture, shape, metal(shape, 5)), 1);
}

const Skins numbers{
    {"comp.jie_num", [] { return level("0123456789阶神灵"); }},
    {"comp.jie1_num", [] { return level("0123456789阶"); }},
    {"comp.jie2_num", [] { return level("0123456789阶神"); }},
    {"comp.zhuan_num", [] { return level("0123456789转魂", rgb(0xF08AFF)); }},
    {"comp.lun", [] { return level("轮", rgb(0xFF8A5A)); }},
    {"comp.jue", [] { return level("觉", rgb(0x6ADCFF)); }},
    {"comp.num.clip_zhanli", power},
    {"comp.tisheng2", [] { return change(true, rgb(0x55E714)); }},
    {"comp.tisheng_3", [] { return change(false, rgb(0xFF4F4F)); }},
    {"comp.jiantou", becomes},
    {"comp.xiaomaoding", bullet},
};

}  // namespace
