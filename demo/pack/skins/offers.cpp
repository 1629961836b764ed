// Headlines and boxes of what is sold for some days.
#include "skins/Skins.h"

namespace {

const uint32_t colours[] = {0x8A5A30, 0x7A8AA0, 0xD8A030, 0xC04030};

Picture name(const char* text, float size) {
    return lettering(text, {.size = size, .paint = vertical(rgb(0xFFFBE0), rgb(0xFFB43A), .15f, .85f), .rim = 2.5f});
}

Picture box(int kind) { return litChest(rgb(colours[kind - 1])); }

Picture artifact(int kind) {
    constexpr int icons[] = {96, 104, 105};
    return inRing(itemIcon(icons[kind - 1], 170), 208, 10);
}
Picture artifactSkill(int kind) {
    return inRing(kind == 4 ? sign(9, 198, rgb(0x2E78D8)) : sign(37, 198, rgb(0xC83C14)), 208, 10);
}

// 1 x 9
Picture discounts() {
    constexpr int width = 62, height = 42;
    Picture all(width, height * 9);
    for (int tenths = 1; tenths <= 9; ++tenths) {
        Picture tag(width, height);
        fill(tag, slab(1, 4, width - 1, height - 4, 7), vertical(rgb(0xE84A30), rgb(0x9A1E14), 4, height - 4));
        layCentred(tag, lettering(std::to_string(tenths) + "折", {.size = 23, .rim = 2}), width / 2, height / 2);
        all.lay(tag, 0, (tenths - 1) * height);
    }
    return all;
}

const Skins boxes("fuli_baoxiang.#", 1, 4, box);
const Skins artifacts("jihuo.#", 1, 3, artifact);
const Skins artifactSkills("jihuo.#", 4, 5, artifactSkill);
const Skins names{
    {"hefu.clip_zhekou", discounts},
    {"nianshou.shouling", [] { return inRing(emblem(bull, 124, rgb(0xA82A1C)), 130, 8); }},
    {"fuli_baoxiang.mingzi1", [] { return name("勇者宝箱", 32); }},
    {"fuli_baoxiang.mingzi2", [] { return name("王者宝箱", 32); }},
    {"fuli_baoxiang.mingzi3", [] { return name("至尊宝箱", 32); }},
    {"kaifu.tehui.1", [] { return name("勇者礼包", 32); }},
    {"kaifu.tehui.2", [] { return name("王者礼包", 32); }},
    {"kaifu.tehui.3", [] { return name("至尊礼包", 32); }},
    {"kaifu.tehui.4", [] { return name("转职礼包", 32); }},
    {"kaifu.tehui.an1", [] { return name("勇者礼包", 26); }},
    {"kaifu.tehui.an2", [] { return name("王者礼包", 26); }},
    {"kaifu.tehui.an3", [] { return name("至尊礼包", 26); }},
    {"kaifu.tehui.an4", [] { return name("转职礼包", 26); }},
};

}  // namespace
