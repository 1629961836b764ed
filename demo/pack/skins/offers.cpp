// Pictures for offers that are sold for some days only: their names, chests and discounts.
#include "skins/Skins.h"

namespace {

constexpr uint32_t chestColours[] = {0x8A5A30, 0x7A8AA0, 0xD8A030, 0xC04030};  // by the kind of the chest, from 1 on

Picture nameOfOffer(const char* text, float size) {
    return lettering(text, {.size = size, .paint = gradient(rgb(0xFFFBE0), rgb(0xFFB43A), .15f, .85f), .rim = 2.5f});
}

Picture chestOfKind(int kind) { return shiningChest(rgb(chestColours[kind - 1])); }

// The weapon or the skill that an offer activates, by its number.
Picture weapon(int number) {
    constexpr int icons[] = {96, 104, 105};
    return framedByRing(itemIcon(icons[number - 1], 170), 208, 10);
}
Picture weaponSkill(int number) {
    Picture icon = number == 4 ? skillIcon(9, 198, rgb(0x2E78D8)) : skillIcon(37, 198, rgb(0xC83C14));
    return framedByRing(icon, 208, 10);
}

// Price tags for 1 to 9 tenths of the price, one below the other.
Picture discounts() {
    constexpr int width = 62, height = 42;
    Picture column(width, height * 9);
    Shape shape = roundedBox(1, 4, width - 1, height - 4, 7);
    for (int tenths = 1; tenths <= 9; ++tenths) {
        Picture tag(width, height);
        fill(tag, shape, gradient(rgb(0xE84A30), rgb(0x9A1E14), 4, height - 4));
        drawCentred(tag, lettering(std::to_string(tenths) + "折", {.size = 23, .rim = 2}), width / 2, height / 2);
        column.draw(tag, 0, (tenths - 1) * height);
    }
    return column;
}

const Skins chests("fuli_baoxiang.#", 1, 4, chestOfKind);
const Skins weapons("jihuo.#", 1, 3, weapon);
const Skins weaponSkills("jihuo.#", 4, 5, weaponSkill);
const Skins names{
    {"hefu.clip_zhekou", discounts},
    {"nianshou.shouling", [] { return framedByRing(colouredIcon(bull, 124, rgb(0xA82A1C)), 130, 8); }},
    {"fuli_baoxiang.mingzi1", [] { return nameOfOffer("勇者宝箱", 32); }},
    {"fuli_baoxiang.mingzi2", [] { return nameOfOffer("王者宝箱", 32); }},
    {"fuli_baoxiang.mingzi3", [] { return nameOfOffer("至尊宝箱", 32); }},
    {"kaifu.tehui.1", [] { return nameOfOffer("勇者礼包", 32); }},
    {"kaifu.tehui.2", [] { return nameOfOffer("王者礼包", 32); }},
    {"kaifu.tehui.3", [] { return nameOfOffer("至尊礼包", 32); }},
    {"kaifu.tehui.4", [] { return nameOfOffer("转职礼包", 32); }},
    {"kaifu.tehui.an1", [] { return nameOfOffer("勇者礼包", 26); }},
    {"kaifu.tehui.an2", [] { return nameOfOffer("王者礼包", 26); }},
    {"kaifu.tehui.an3", [] { return nameOfOffer("至尊礼包", 26); }},
    {"kaifu.tehui.an4", [] { return nameOfOffer("转职礼包", 26); }},
};

}  // namespace
