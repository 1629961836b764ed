#pragma once
#include "gamedata/ItemDataManager.h"

// What he has in his bag of things that do the same.
struct Potions {
    using Item = ItemDataManager::Item;
    static constexpr const char *healing = "blood_magic", *mana = "magic";

    static std::string effectOf(int32_t cid);
    static double valueOf(const PropsVO& item);
    // All that he may use, and hasn't put into a trade: the strongest first.
    static std::vector<Item> all(const std::string& effect);
    static Item best(const std::string& effect);
};
