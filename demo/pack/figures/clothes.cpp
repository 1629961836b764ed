#include "figures/clothes.h"

const std::vector<Outfit> outfits{
    {"cloth", {"cloth_sandals", "cloth_pants", "cloth_gloves", "cloth_shirt"}},
    {"leather", {"leather_boots", "leather_pants", "leather_gloves", "leather_chest"}},
    {"chain", {"chain_boots", "chain_greaves", "chain_gloves", "chain_cuirass"}},
    {"plate", {"plate_boots", "plate_greaves", "plate_gauntlets", "plate_cuirass"}},
    {"mage", {"mage_boots", "mage_skirt", "mage_sleeves", "mage_vest"}, "mage_hood"},
    {"mage_alt1", {"mage_boots_alt1", "mage_skirt_alt1", "mage_sleeves_alt1", "mage_vest_alt1"}},
    {"mage_alt2", {"mage_boots_alt2", "mage_skirt_alt2", "mage_sleeves_alt2", "mage_vest_alt2"}, "mage_hood_alt2"},
};

Figure::Look dressed(const Outfit& outfit, bool isWoman) {
    std::string art = isWoman ? "avatar/female/" : "avatar/male/";
    Figure::Look look;
    for (const char* part : outfit.worn) look.layers.push_back(art + part);
    look.layers.push_back(art + (outfit.hood ? outfit.hood : isWoman ? "head_long" : "head_short"));
    return look;
}
