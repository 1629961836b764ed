/*
 * Lists the clothes of characters and turns an outfit into the picture layers of a figure. A
 * fashion names an outfit, whose layers are built first and then tinted, so its second field must
 * match a name in `outfits`: the lookup result is dereferenced at once.
 */
#include "figures/clothes.h"

// Other code picks outfits by position: the first is the look without clothes of one's own, the
// second dresses the miner. Add new ones at the end.
const std::vector<Outfit> outfits{
    {"cloth", {"cloth_sandals", "cloth_pants", "cloth_gloves", "cloth_shirt"}},
    {"leather", {"leather_boots", "cloth_pants", "leather_gloves", "leather_chest"}},
    {"chain", {"chain_boots", "chain_greaves", "chain_gloves", "chain_cuirass"}},
    {"plate", {"plate_boots", "plate_greaves", "plate_gauntlets", "plate_cuirass"}},
    {"mage", {"mage_boots", "mage_skirt", "mage_sleeves", "mage_vest"}, "mage_hood"},
    {"mage_alt1", {"mage_boots_alt1", "mage_skirt_alt1", "mage_sleeves_alt1", "mage_vest_alt1"}},
    {"mage_alt2", {"mage_boots_alt2", "mage_skirt_alt2", "mage_sleeves_alt2", "mage_vest_alt2"}, "mage_hood_alt2"},
};

// For a woman, "fashion_violet" becomes the layers of "plate", then head_long, plate_helm and
// zweihander, under the model name "fashion_violet_2".
const std::vector<Fashion> fashions{
    {"plate_ember", "plate", nullptr, nullptr, rgb(0xD8602A, .45f)},
    {"mage_ember", "mage_alt2", nullptr, nullptr, rgb(0xFF7A2A, .5f)},
    {"robe_ember", "mage_alt1", nullptr, nullptr, rgb(0xE0A040, .5f)},
    {"plate_frost", "plate", nullptr, nullptr, rgb(0x8AC8F0, .5f)},
    {"mage_frost", "mage", nullptr, nullptr, rgb(0x6AA8FF, .5f)},
    {"robe_frost", "mage_alt1", nullptr, nullptr, rgb(0xB8E8F0, .55f)},
    {"plate_royal", "plate", nullptr, nullptr, rgb(0xF0C050, .5f)},
    {"mage_royal", "mage_alt2", nullptr, nullptr, rgb(0x8A4AD0, .55f)},
    {"robe_royal", "mage", nullptr, nullptr, rgb(0xF0D890, .5f)},
    {"plate_demon", "plate", nullptr, nullptr, rgb(0x7A1428, .6f)},
    {"mage_demon", "mage", nullptr, nullptr, rgb(0xC0203A, .6f)},
    {"robe_demon", "mage_alt1", nullptr, nullptr, rgb(0x6A2A8A, .6f)},
    {"fashion_violet", "plate", "plate_helm", "zweihander", rgb(0x8A5AD0, .55f)},
    {"fashion_crimson", "mage_alt2", nullptr, "greatsword", rgb(0xE04A30, .6f)},
    {"fashion_silver", "mage", nullptr, "greatstaff", rgb(0xD8ECFF, .7f)},
    {"fashion_gold", "plate", "plate_helm", "greatsword", rgb(0xFFB830, .65f)},
    {"fashion_jade", "plate", "plate_helm", "zweihander", rgb(0x28B078, .6f)},
};

Figure::Look dressed(const Outfit& outfit, bool isWoman) {
    std::string art = isWoman ? "avatar/female/" : "avatar/male/";
    Figure::Look look;
    // Keeps the order of `worn`, since later layers lie over earlier ones.
    for (const char* part : outfit.worn) look.layers.push_back(art + part);
    const char* hair = isWoman ? "head_long" : "head_short";
    // The head comes last, and a hood takes the place of the hair: "mage" ends with mage_hood,
    // "mage_alt1" with head_long or head_short.
    look.layers.push_back(art + (outfit.hood ? outfit.hood : hair));
    return look;
}
