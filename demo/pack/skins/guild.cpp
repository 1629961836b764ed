// Pictures for the guild and its city: dice, discounts, and the kinds of buildings.
#include "skins/Skins.h"

namespace {

// Dice with the numbers 0 to 9, side by side.
Picture dice() {
    constexpr int size = 84, count = 10;
    const Shape edge = roundedBox(2, 2, size - 2, size - 2, 14);
    Picture row(size * count, size);
    for (int number = 0; number < count; ++number) {
        Picture die(size, size);
        fill(die, edge, gradient(rgb(0xFFFDF2), rgb(0xD8C9A8), 0, size));
        fill(die, outline(edge, 3), rgb(0xB08A48));
        Lettering style{.size = 52, .paint = rgb(0x8E2417), .rim = 0, .bold = .07f};
        drawCentred(die, lettering(std::to_string(number), style), size / 2, size / 2);
        row.draw(die, number * size, 0);
    }
    return row;
}

// A price tag for a discount. The client writes the number on it.
Picture discount() {
    Picture picture(96, 38);
    Shape tag = polygon({{14, 2}, {94, 2}, {94, 36}, {14, 36}, {3, 19}});
    return withRim(fill(picture, tag, gradient(rgb(0xF0503A), rgb(0xA81E14), 0, 38)), 1);
}

// The signs of the buildings, side by side. Each building raises one value of the members: life, mana, lowest and
// highest attack, lowest and highest defence.
Picture buildings() {
    constexpr std::pair<int, uint32_t> signs[] = {{11, 0x8E2417}, {20, 0x2C5A9E}, {1, 0x8A5A20},
                                                  {31, 0x6A3CA0}, {4, 0x2F6B3A},  {4, 0x9A7A22}};
    constexpr int size = 56;
    Picture row(size * static_cast<int>(std::size(signs)), size);
    for (int x = 0; auto [icon, colour] : signs) {
        row.draw(framedByRing(skillIcon(icon, size - 4, rgb(colour)), size, 4), x, 0);
        x += size;
    }
    return row;
}

const Skins guild{
    {"guild.clip_jianzhu", buildings},  // 6 x 1
    {"guild.clip_touzi", dice},         // 10 x 1
    {"comp.zhekou", discount},
    {"comp.clip_zhe", [] { return characterSheet("123456789", 9, 22, 26, {.size = 24, .rim = 2}); }},  // 9 x 1
};

}  // namespace
