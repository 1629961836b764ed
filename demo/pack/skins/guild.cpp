// The guild and its city: dice with ten faces, and what is cheaper for some.
#include "skins/Skins.h"

namespace {

Picture dice() {
    constexpr int size = 84;
    Picture all(size * 10, size);
    for (int face = 0; face < 10; ++face) {
        Picture die(size, size);
        fill(die, slab(2, 2, size - 2, size - 2, 14), vertical(rgb(0xFFFDF2), rgb(0xD8C9A8), 0, size));
        fill(die, outline(slab(2, 2, size - 2, size - 2, 14), 3), rgb(0xB08A48));
        layCentred(die, lettering(std::to_string(face), {.size = 52, .paint = rgb(0x8E2417), .rim = 0, .bold = .07f}),
                   size / 2, size / 2);
        all.lay(die, face * size, 0);
    }
    return all;
}

Picture discount() {
    Picture tag(96, 38);
    return rimmed(fill(tag, polygon({{14, 2}, {94, 2}, {94, 36}, {14, 36}, {3, 19}}),
                       vertical(rgb(0xF0503A), rgb(0xA81E14), 0, 38)),
                  1);
}

// What the buildings are for: life, mana, and the least and the most of a blow and of armour.
Picture buildings() {
    constexpr std::pair<int, uint32_t> signs[] = {{11, 0x8E2417}, {20, 0x2C5A9E}, {1, 0x8A5A20},
                                                  {31, 0x6A3CA0}, {4, 0x2F6B3A},  {4, 0x9A7A22}};
    constexpr int size = 56;
    Picture all(size * static_cast<int>(std::size(signs)), size);
    for (int x = 0; auto [icon, colour] : signs) {
        all.lay(inRing(sign(icon, size - 4, rgb(colour)), size, 4), x, 0);
        x += size;
    }
    return all;
}

const Skins guild{
    {"guild.clip_jianzhu", buildings},  // 6 x 1
    {"guild.clip_touzi", dice},         // 10 x 1
    {"comp.zhekou", discount},
    {"comp.clip_zhe", [] { return sheet("123456789", 9, 22, 26, {.size = 24, .rim = 2}); }},  // 9 x 1
};

}  // namespace
