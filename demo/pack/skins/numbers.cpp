// Characters for levels and other numbers that are drawn as pictures, and small signs beside texts.
#include "skins/Skins.h"

namespace {

// The characters for a level, one below the other.
Picture levelCharacters(const char* characters, Colour colour = rgb(0xFFD24A)) {
    Lettering style{.size = 30, .paint = gradient(rgb(0xFFFFFF), colour, .2f, .8f), .rim = 3};
    return characterSheet(characters, 1, 38, 40, style);
}

// The digits for the combat power of a character.
Picture powerDigits() {
    Lettering style{.size = 36, .paint = gradient(rgb(0xFFF6C0), rgb(0xF0881C), .2f, .85f), .rim = 3, .bold = .08f};
    return characterSheet("0123456789", 1, 28, 44, style);
}

// A triangle for a value that has risen or fallen.
Picture changeMark(bool isRisen, Colour colour) {
    Shape up = polygon({{9, 2}, {16, 15}, {2, 15}}), down = polygon({{9, 16}, {16, 3}, {2, 3}});
    Picture picture(18, 18);
    return withRim(fill(picture, isRisen ? up : down, colour), 1);
}

// An arrow between an old and a new value.
Picture arrowToNewValue() {
    Picture picture(22, 18);
    Shape arrow = joined(roundedBox(2, 7, 12, 11), polygon({{11, 2}, {20, 9}, {11, 16}}));
    return withRim(fill(picture, arrow, rgb(0x55E714)), 1);
}

// The golden sign at the beginning of an entry in a list.
Picture bullet() {
    Picture picture(18, 18);
    Shape shape = polygon({{9, 2}, {16, 9}, {9, 16}, {2, 9}});
    return withRim(fill(picture, shape, metal(shape, 5)), 1);
}

const Skins numbers{
    {"comp.jie_num", [] { return levelCharacters("0123456789阶神灵"); }},
    {"comp.jie1_num", [] { return levelCharacters("0123456789阶"); }},
    {"comp.jie2_num", [] { return levelCharacters("0123456789阶神"); }},
    {"comp.zhuan_num", [] { return levelCharacters("0123456789转魂", rgb(0xF08AFF)); }},
    {"comp.lun", [] { return levelCharacters("轮", rgb(0xFF8A5A)); }},
    {"comp.jue", [] { return levelCharacters("觉", rgb(0x6ADCFF)); }},
    {"comp.num.clip_zhanli", powerDigits},
    {"comp.tisheng2", [] { return changeMark(true, rgb(0x55E714)); }},
    {"comp.tisheng_3", [] { return changeMark(false, rgb(0xFF4F4F)); }},
    {"comp.jiantou", arrowToNewValue},
    {"comp.xiaomaoding", bullet},
};

}  // namespace
