#pragma once
#include "gamedata/ItemDataManager.h"

// Finds items in the player's bag by their effect, mostly potions.
struct Potions {
    using Item = ItemDataManager::Item;
    static constexpr const char *healing = "blood_magic", *mana = "magic";

    static std::string effectOf(int32_t cid);
    static double valueOf(const PropsVO& item);  // how much life or mana it restores
    // All items with the effect that the player's level allows, the strongest first. Items that he offers in a trade
    // are left out.
    static std::vector<Item> all(const std::string& effect);
    static Item best(const std::string& effect);  // null when there is none
};
