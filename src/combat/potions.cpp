/*
 * Picks items from the bag by the effect that their row in the table "prop" names. Each call
 * filters and sorts the whole bag again, and best() takes the first hit.
 */
#include "combat/potions.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"

std::string Potions::effectOf(int32_t cid) { return table("prop")[cid]["effect"].s("name"); }
double Potions::valueOf(const PropsVO& item) { return table("prop")[item.cid]["effect"].d("value"); }

std::vector<Potions::Item> Potions::all(const std::string& effect) {
    std::vector<Item> found;
    const auto& store = session<ItemDataManager>();
    for (const Item& item : store.itemarr()) {
        bool mayUse = item && item->uselvl <= myself().uselvl() && !store.isGrey(item->id);
        if (mayUse && effectOf(item->cid) == effect) found.push_back(item);
    }
    // The negated value puts the strongest first: 500 and 200 are sorted as -500 and -200.
    sortBy(found, [](const Item& item) { return -valueOf(*item); });
    return found;
}

Potions::Item Potions::best(const std::string& effect) {
    auto found = all(effect);
    return found.empty() ? nullptr : found[0];
}
