// Talismans that bring luck with monsters, and the packs that come then.
#include "skins/Skins.h"

namespace {

struct Talisman {
    const char* name;
    int icon;
    uint32_t colour;
};
constexpr Talisman talismans[] = {{"青木符", 79, 0x4AD04A}, {"玄水符", 78, 0x4AA0FF}, {"疾风符", 77, 0xB8E8E0},
                                  {"烈火符", 74, 0xFF6A3A}, {"圣光符", 75, 0xFFF08A}, {"金龙符", 76, 0xFFB43A}};

Picture name(const char* text, uint32_t colour, float size) {
    Picture picture(220, 54);
    return layCentred(
        picture, lettering(text, {.size = size, .paint = vertical(rgb(0xFFFBE0), rgb(colour), .15f, .85f), .rim = 3}),
        110, 27);
}
Picture names() {
    Picture all(220, 54 * 6);
    for (int i = 0; i < 6; ++i) all.lay(name(talismans[i].name, talismans[i].colour, 42), 0, i * 54);
    return all;
}
Picture signs() {
    Picture all(64, 64 * 6);
    for (int i = 0; i < 6; ++i) all.lay(inRing(talisman(i + 1, 58), 64, 5), 0, i * 64);
    return all;
}

Picture packs() {
    constexpr uint32_t colours[] = {0xE89A60, 0xD0E4FF, 0xFFD848};
    Picture all(130, 130 * 3);
    for (int kind = 0; kind < 3; ++kind) all.lay(litChest(rgb(colours[kind])), 0, kind * 130);
    return all;
}

Picture rates() {
    constexpr const char* times[] = {"x1", "x2", "x3", "x4"};
    Picture all(60, 36 * 4);
    for (int i = 0; i < 4; ++i)
        layCentred(
            all,
            lettering(times[i], {.size = 30, .paint = vertical(rgb(0xFFF6C8), rgb(0xF09A1E), .15f, .85f), .rim = 2}),
            30, i * 36 + 18);
    return all;
}

const Skins skins{{"mojin.mingzi", names}, {"mojin.fu", signs}, {"mojin.dabao", packs}, {"mojin.beilv", rates}};

}  // namespace

Picture talisman(int tier, int size) {
    const Talisman& wanted = talismans[tier - 1];
    return tinted(itemIcon(wanted.icon, size), mix(rgb(wanted.colour), rgb(0xFFFFFF), .2f) * 1.2f);
}
