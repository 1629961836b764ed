// Talismans that give the player better loot from monsters, and the packs that he can win with them.
#include "skins/Skins.h"

namespace {

struct Talisman {
    const char* name;
    int icon;
    uint32_t colour;
};
constexpr Talisman talismans[] = {{"青木符", 79, 0x4AD04A}, {"玄水符", 78, 0x4AA0FF}, {"疾风符", 77, 0xB8E8E0},
                                  {"烈火符", 74, 0xFF6A3A}, {"圣光符", 75, 0xFFF08A}, {"金龙符", 76, 0xFFB43A}};

constexpr int tiers = std::size(talismans);

// The names of all talismans, one below the other.
Picture names() {
    constexpr int width = 220, height = 54;
    Picture column(width, height * tiers);
    for (int i = 0; i < tiers; ++i) {
        Paint paint = gradient(rgb(0xFFFBE0), rgb(talismans[i].colour), .15f, .85f);
        Picture name(width, height);
        drawCentred(name, lettering(talismans[i].name, {.size = 42, .paint = paint, .rim = 3}), width / 2, height / 2);
        column.draw(name, 0, i * height);
    }
    return column;
}
Picture signs() {
    constexpr int size = 64;
    Picture column(size, size * tiers);
    for (int i = 0; i < tiers; ++i) column.draw(framedByRing(talisman(i + 1, 58), size, 5), 0, i * size);
    return column;
}

Picture packs() {
    constexpr uint32_t colours[] = {0xE89A60, 0xD0E4FF, 0xFFD848};
    return stacked({shiningChest(rgb(colours[0])), shiningChest(rgb(colours[1])), shiningChest(rgb(colours[2]))});
}

// How many times better the loot is, one below the other.
Picture multipliers() {
    constexpr int width = 60, height = 36, count = 4;
    Lettering style{.size = 30, .paint = gradient(rgb(0xFFF6C8), rgb(0xF09A1E), .15f, .85f), .rim = 2};
    Picture column(width, height * count);
    for (int i = 0; i < count; ++i)
        drawCentred(column, lettering("x" + std::to_string(i + 1), style), width / 2, i * height + height / 2);
    return column;
}

const Skins skins{{"mojin.mingzi", names}, {"mojin.fu", signs}, {"mojin.dabao", packs}, {"mojin.beilv", multipliers}};

}  // namespace

Picture talisman(int tier, int size) {
    const Talisman& wanted = talismans[tier - 1];
    return tinted(itemIcon(wanted.icon, size), mix(rgb(wanted.colour), rgb(0xFFFFFF), .2f) * 1.2f);
}
