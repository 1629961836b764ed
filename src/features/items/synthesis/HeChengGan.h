#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "screens/alerts/alerts.h"

#include <vector>

// What can be made out of other things: rows of the table "foundry", by their kinds and the ids of what is made.
struct HeChengGan {
    struct Category {
        int32_t id;
        std::string name;
        std::vector<int32_t> kinds;
        int32_t level, hero, weizhi;  // of its first recipe, for scripts
    };
    enum Screen : int32_t { Bag = 1, Outfits };                     // each shows other categories
    static const std::vector<Category>& getCHdalei(Screen screen);  // read once
    static const Value& kind(int32_t id);
    static std::string nameOf(int32_t kind);

    // Some recipes are for who has a hero of that level.
    static bool hasLevel(const Value& recipe, Tell tell);
    // The second thing that it takes, or the money in its place; and all that goes for so many.
    static Price second(const Value& recipe);
    static std::vector<Price> costs(const Value& recipe, int32_t count);
    static int32_t most(const Value& recipe);  // how often he could make it now
    static bool isHeChenBool(const Value& recipe) { return most(recipe) > 0; }
    static bool HeButtonXiao(int32_t kind);  // something of it
    static bool showGan(Screen screen = Bag);
};
