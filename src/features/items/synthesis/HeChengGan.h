#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "screens/alerts/alerts.h"

#include <vector>

// The recipes for synthesizing items. The table "foundry" has them by their kind and by the id of the produced item.
struct HeChengGan {
    // A category contains several kinds of recipes, such as all those for potions.
    struct Category {
        int32_t id;
        std::string name;
        std::vector<int32_t> kinds;
        int32_t level, hero, weizhi;  // only for scripts: level, "extra_type" and screen of the first recipe
    };
    enum Screen : int32_t { Bag = 1, Outfits };  // the two pages with recipes, which have different categories
    static const std::vector<Category>& categoriesOf(Screen screen);
    static const Value& kind(int32_t id);  // the recipes of a kind
    static std::string nameOf(int32_t kind);

    // Whether the player has reached the level for a recipe. Some recipes need a hero of this level instead.
    static bool hasLevel(const Value& recipe, Tell tell);
    // Returns the second cost of a recipe, besides its first material: another item, or money.
    static Price second(const Value& recipe);
    // Returns everything that the player needs to produce `count` items.
    static std::vector<Price> costs(const Value& recipe, int32_t count);
    static int32_t most(const Value& recipe);  // how many items the player can produce now
    static bool canMake(const Value& recipe) { return most(recipe) > 0; }
    // Whether the player can produce anything of this kind, or on this page.
    static bool canMakeKind(int32_t kind);
    static bool canMakeAny(Screen screen = Bag);
};
