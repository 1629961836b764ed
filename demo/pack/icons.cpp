// Writes all icons that are files of their own: of items, currencies, features, states and skills. The client loads
// them when they are needed.
#include "art/Flare.h"
#include "art/text.h"
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"
#include "figures/clothes.h"
#include "figures/thumbnail.h"
#include "skins/Skins.h"
#include "skins/things.h"
#include "Step.h"

namespace {

constexpr int side = 64;

// The numbers of the icons in the free art, by the names that the table of items uses ("jid").
const std::map<std::string, int> items{
    // worn
    {"cloth", 129},
    {"mage", 137},
    {"leather", 145},
    {"chain", 153},
    {"plate", 161},
    {"mage_alt1", 185},
    {"mage_alt2", 193},
    {"chain_2", 153},  // of heroines
    {"mage_2", 137},
    {"mage_alt1_2", 185},
    {"mage_alt2_2", 193},
    {"leather_hood", 144},
    {"chain_coif", 152},
    {"plate_helm", 160},
    {"mage_hood", 136},
    {"mage_hood_alt1", 184},
    {"mage_hood_alt2", 192},
    {"cloth_gloves", 130},
    {"leather_gloves", 146},
    {"chain_gloves", 154},
    {"plate_gauntlets", 162},
    {"cloth_pants", 131},
    {"leather_pants", 147},
    {"chain_greaves", 155},
    {"plate_greaves", 163},
    {"cloth_sandals", 132},
    {"leather_boots", 148},
    {"chain_boots", 156},
    {"plate_boots", 164},
    {"boots", 176},
    {"belt", 208},
    {"ring_silver", 198},
    {"ring_gold", 199},
    {"ring_band", 200},
    {"ring_blue", 204},
    {"ring_green", 205},
    {"ring_red", 207},
    {"ring_signet", 203},
    {"necklace_green", 212},
    {"necklace_red", 213},
    {"necklace_blue", 214},
    {"necklace_white", 215},
    // carried
    {"dagger", 96},
    {"shortsword", 97},
    {"longsword", 98},
    {"greatsword", 99},
    {"zweihander", 100},
    {"smith_hammer", 101},
    {"war_hammer", 102},
    {"maul", 103},
    {"wand", 104},
    {"rod", 105},
    {"staff", 106},
    {"greatstaff", 107},
    {"club", 109},
    {"reinforced_club", 110},
    {"mace", 111},
    {"slingshot", 112},
    {"shortbow", 113},
    {"longbow", 114},
    {"greatbow", 115},
    {"hand_axe", 117},
    {"infantry_axe", 118},
    {"battle_axe", 119},
    {"buckler", 120},
    {"iron_buckler", 121},
    {"shield", 122},
    // used
    {"potion_red", 64},
    {"potion_blue", 65},
    {"potion_green", 80},
    {"potion_violet", 81},
    {"potion_yellow", 82},
    {"potion_cyan", 83},
    {"potion_red_large", 85},
    {"orb", 83},
    {"orb_1", 83},  // partly full
    {"orb_2", 81},
    {"ascent", 80},
    {"ascent_1", 80},
    {"ascent_2", 82},
    {"potion_blue_large", 87},
    {"scroll_earth", 73},
    {"scroll_fire", 74},
    {"scroll_light", 75},
    {"scroll_gold", 76},
    {"scroll_wind", 77},
    {"scroll_water", 78},
    {"gem_blue", 68},
    {"gem_green", 69},
    {"gem_red", 70},
    {"coins", 88},
    {"letter", 224},
    {"book", 225},
    {"key", 226},
    {"bear", 216},
    {"owl", 217},
    {"monkey", 218},
    {"turtle", 219},
};

// The pictures of the currencies by their ids. The table of items has no icons for them.
const std::map<std::string, const char*> currencies{
    {"1", "comp.yuanbao"},  {"2", "comp.yuanbao"}, {"3", "comp.jinbi"},  {"4", "comp.jinbi"},
    {"7", "comp.jifen"},    {"12", "comp.jinbi"},  {"16", "comp.jifen"}, {"17", "comp.longbi"},
    {"29", "kuafu.1v1.bi"}, {"31", "kuafu.1v1.bi"}};

// Special rings that only scripts show, and the items whose icons they use.
const std::pair<const char*, const char*> rings[] = {
    {"105000101", "ring_silver"}, {"10005_1", "ring_red"}, {"10005_2", "ring_blue"}};

// Features that the player unlocks later. Their icons are those of their buttons.
const char* const features[] = {"btn_jineng",
                                "but_dz",
                                "but_hh",
                                "btn_zuoqi",
                                "btn_cb",
                                "btn_jf",
                                "you.btn_tongtian",
                                "you.btn_longcheng",
                                "you.btn_saiji",
                                "you.btn_kuafu",
                                "you.btn_yongzhezhilu",
                                "you.btn_wangchengzhengba"};
// The background on which a window announces a feature: a part of a landscape. The client draws a figure in front of
// it.
struct Preview {
    const char *name, *landscape;
    int left;  // where the part begins
};
const Preview previews[] = {
    {"jineng", "badlands", 0},     {"zuoqi", "badlands", 400},        {"saiji", "badlands", 800},
    {"tongtian", "ice_palace", 0}, {"chibang", "ice_palace", 400},    {"kuafu", "ice_palace", 800},
    {"duanzao", "fire_temple", 0}, {"hanghui", "fire_temple", 250},   {"shouling", "fire_temple", 400},
    {"xiuluo", "ice_palace", 200}, {"longcheng", "fire_temple", 800},
};

// The icons and colours of states such as poisoned, by the ids of the states.
const std::map<std::string, std::pair<int, Colour>> states{
    {"10", {33, rgb(0xC89A14)}},  {"20", {20, rgb(0xC84878)}},  {"28", {13, rgb(0x707070)}},
    {"9", {15, rgb(0x8A3CB8)}},   {"31", {26, rgb(0x6A3CA0)}},  {"52", {27, rgb(0xA03020)}},
    {"14", {27, rgb(0x3F8A1E)}},  {"29", {12, rgb(0xC89A14)}},  {"60", {4, rgb(0x2E78D8)}},
    {"108", {37, rgb(0xC83C14)}}, {"140", {20, rgb(0x3C8A28)}}, {"151", {26, rgb(0xB08A20)}},
    {"45", {21, rgb(0xC83C14)}},  {"11", {33, rgb(0xC83C14)}},  {"109", {20, rgb(0xC83C14)}},
    {"127", {26, rgb(0x6A3CA0)}}, {"201", {20, rgb(0xD06A90)}}, {"202", {20, rgb(0xD04A80)}},
    {"203", {20, rgb(0xD02A70)}}, {"19", {19, rgb(0x3C8A28)}},  {"25", {31, rgb(0xC83C14)}},
    {"26", {30, rgb(0xB08A20)}},  {"30", {4, rgb(0x2E78D8)}},   {"33", {11, rgb(0x3F8A1E)}},
    {"141", {1, rgb(0x6A3CA0)}},  {"12", {37, rgb(0x8A5A20)}},  {"210", {37, rgb(0xC83C14)}},
    {"211", {37, rgb(0x2E78D8)}}, {"212", {37, rgb(0x3F8A1E)}}, {"213", {37, rgb(0x8A3CB8)}},
    {"214", {37, rgb(0xC89A14)}}, {"215", {37, rgb(0x707070)}}, {"152", {4, rgb(0xB08A20)}}};

// The ids and names of skills that a player uses together with his heroes.
const std::pair<const char*, const char*> combos[] = {
    {"462000011", "龙虎合击"}, {"462000021", "冰封万里"}, {"462000031", "九天雷动"}};

constexpr int ranks = 5;  // of duellists

// The signs for the twelve stages of rebirth.
constexpr int stageSigns[] = {1, 5, 9, 13, 17, 21, 25, 29, 2, 6, 10, 14};

// Draws a picture of the interface by its name.
Picture drawSkin(const std::string& name) {
    for (const Skins::Skin& skin : Skins::all())
        if (skin.name == name) return skin.draw();
    throw std::runtime_error("there is no skin " + name);
}

void save(const std::string& path, const Picture& picture) {
    writeFile(path + ".atf", OnCompFuns::unDoAtf(writeATF(picture.toPixels())));
}

void writeItems(const std::string& out) {
    for (const auto& [name, number] : items) writeIcon(out, name, itemIcon(number, side));
    for (const auto& [name, draw] : things()) writeIcon(out, name, draw());
    for (const Fashion& fashion : fashions) {
        Picture icon = dyed(itemIcon(items.at(fashion.outfit), side), fashion.tint);
        writeIcon(out, fashion.name, icon);
        writeIcon(out, fashion.name + std::string("_2"), icon);  // for women
    }
}

// Icons for everything besides items that a reward can contain, such as money and experience.
void writeRewards(const std::string& icons) {
    const std::string inBag = icons + "icon/android/", onGround = icons + "tool/android/";
    for (const auto& [id, skin] : currencies) {
        save(inBag + id, scaled(drawSkin(skin), side, side));
        save(onGround + id, drawSkin(skin));
    }
    for (auto [id, name] : rings) save(inBag + id, itemIcon(items.at(name), side));
    save(inBag + "5", skillIcon(20, side, rgb(0x3C8A28)));  // experience
    save(inBag + "9", skillIcon(26, side, rgb(0x8A3CB8)));  // prestige
    // The ranks of duellists. Their shields lie below each other in one picture.
    Picture shields = drawSkin("kuafu.1v1.clip_dw_da");
    int height = shields.height / ranks;
    for (int rank = 0; rank < ranks; ++rank) {
        Picture shield = scaled(shields.cropped({0, rank * height, shields.width, height}), .56), icon(128, 128);
        save(inBag + "rank_" + std::to_string(rank + 1), drawCentred(icon, shield, 64, 64));
    }
}

// Icons for features that the player unlocks later, and the landscapes that announce them.
void writeFeatures(const std::string& folder) {
    for (const char* feature : features)
        save(folder + feature, scaled(drawSkin(std::string("zhukong.") + feature), side, side));
    for (const Preview& preview : previews) {
        Picture part = landscape(preview.landscape).cropped({preview.left, 230, 800, 298});
        save(folder + preview.name, scaled(part, 512, 256));
    }
}

// Banners with the icon and the name of a skill.
void writeCombos(const std::string& folder) {
    for (const auto& [id, name] : combos) {
        Picture banner(420, 120);
        banner.draw(drawSkin("skill." + std::string(id)), 0, 18);
        save(folder + id, drawCentred(banner, lettering(name, {.size = 70, .rim = 4}), 260, 60));
    }
}

// Writes all icons into the folders in which the client looks for them.
void make(const std::string& out) {
    const std::string icons = out + "/assets/icon/";
    writeItems(out);
    writeRewards(icons);
    writeFeatures(icons + "kaiqi/android/");
    writeCombos(icons + "heji/android/");
    for (size_t i = 0; i < std::size(stageSigns); ++i) {
        Picture sign = framedByRing(skillIcon(stageSigns[i], 60, rgb(0x8A5A20)), 60, 4);
        save(icons + "feisheng/android/fs_" + std::to_string(i + 1), sign);
    }
    for (const auto& [id, look] : states) {
        auto [icon, colour] = look;
        save(icons + "state/android/" + id, framedByRing(skillIcon(icon, 60, colour), side, 4));
    }
    // The word for a market stall, over the head of a player who has one.
    save(out + "/assets/img/android/other/baitan", scaled(lettering("摆摊", {.size = 44, .rim = 4}), 80, 40));
}

const Step step("icons",
                {"demo/pack/icons.cpp", "demo/pack/figures/clothes.cpp", "demo/pack/figures/thumbnail.cpp",
                 "demo/pack/skins", "demo/pack/art", Flare::root},
                make);

}  // namespace
