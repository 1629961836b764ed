#pragma once
#include "base/value.h"

#include <map>
#include <string>

// Counts of items and money, by their numbers in the table "item".
using Things = std::map<int32_t, int64_t>;

// Adds items to the counts. Bound coins count as coins.
inline void addThing(Things& things, const Value& cid, const Value& count) {
    constexpr int32_t boundCoin = 3, coin = 4;
    things[cid.i() == boundCoin ? coin : cid.i()] += static_cast<int64_t>(count.d());
}

// All that a player owns: in his bags, on sale and in his letters. `states` are the parts of his file, and his money
// comes from his record.
inline Things thingsOf(const Value& states, int64_t ingots, int64_t coins) {
    constexpr int32_t ingot = 1, boundIngot = 2, coin = 4;
    Things things{{ingot, ingots}, {coin, coins}};
    auto add = [&](const Value& item) { addThing(things, item[1], item[2]); };
    const Value& bag = states["bag"];
    for (int64_t i = 1; i < std::ssize(bag[0].items()); i += 2) add(bag[0][i]);
    for (const Value& offer : states["shelf"][0].items()) add(offer[3]);
    for (const Value& letter : states["mail"][0].items()) {
        for (const Value& item : letter[6].items()) addThing(things, item[0], item[1]);
        for (const Value& item : letter[7].items()) add(item);
    }
    addThing(things, boundIngot, bag[3]);
    return things;
}

// Describes each count that has changed. Empty if nothing has.
inline std::string changed(Things before, Things now) {
    std::string list;
    for (const auto& [cid, count] : now) before.try_emplace(cid);
    for (const auto& [cid, count] : before)
        if (now[cid] != count)
            list += " " + std::to_string(count) + " of " + std::to_string(cid) + " became " + std::to_string(now[cid]);
    return list;
}
