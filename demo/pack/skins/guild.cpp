// The guild: dice with ten faces.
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

const Skins guild{{"guild.clip_touzi", dice}};  // 10 x 1

}  // namespace
