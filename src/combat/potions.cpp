#include "combat/potions.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"

std::string Potions::effectOf(int32_t cid) { return table("prop")[cid]["effect"].s("name"); }
double Potions::valueOf(const PropsVO& item) { return table("prop")[item.cid]["effect"].d("value"); }

std::vector<Potions::Item> Potions::all(const std::string& effect) {
    std::vector<Item> all;
    const auto& store = session<ItemDataManager>();
    for (const Item& item : store.itemarr())
        if (item && item->uselvl <= myself().uselvl() && effectOf(item->cid) == effect && !store.isGrey(item->id))
            all.push_back(item);
    sortBy(all, [](const Item& item) { return -valueOf(*item); });
    return all;
}

Potions::Item Potions::best(const std::string& effect) {
    auto all = Potions::all(effect);
    return all.empty() ? nullptr : all[0];
}
