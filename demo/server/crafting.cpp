// Crafting: items are recycled or decomposed into others (回收, 分解), and new items are made by recipes (合成).
#include "Bag.h"
#include "features/items/recycling/messages.h"
#include "features/items/synthesis/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/SequenceUtil.h"
#include "Heroes.h"
#include "OnCommand.h"

#include <map>

namespace crafting {

using namespace demo;

constexpr int32_t ingots = 1, coins = 4, notPossible = 215450, tooFewItems = -1403;

const Value& rowOf(int32_t cid) { return table("item")[cid]; }

using ItemCounts = std::map<int32_t, int32_t>;  // by the id of the item

// Takes items from the player and gives him others for them. The function `addWorth` adds to `worth` what he gets for
// `count` pieces of an item. If he gets nothing for one of the items, the command is refused. The items can lie in the
// bag or in the treasury, which contains prizes.
void exchange(Role& role, const std::vector<SlotCount>& slots,
              void (*addWorth)(const Value& row, int32_t count, ItemCounts& worth)) {
    Bag& bag = role.get<Bag>();
    // All slots are checked before anything is taken.
    for (const SlotCount& slot : slots) {
        int32_t seq = usualSlot(role, slot.id), container = SequenceUtil::GetType(seq);
        bool isAllowedContainer = container == SequenceUtil::sBag || container == SequenceUtil::sbaozang;
        ItemCounts worthOfOne;
        addWorth(rowOf(bag.at(seq).cid), 1, worthOfOne);
        if (!isAllowedContainer || worthOfOne.empty()) throw Refused{notPossible};
    }
    ItemCounts worth;
    for (const ItemRecord& item : bag.take(slots, Went::Silent)) addWorth(rowOf(item.cid), item.counts, worth);
    std::vector<Value> items, counts;
    for (auto [cid, count] : worth) {
        items.push_back(cid);
        counts.push_back(count);
    }
    bag.reward(items, counts, Came::Found);
}

void addRecycled(const Value& row, int32_t count, ItemCounts& worth) {
    const Value &items = row["hs_item"], &counts = row["hs_num"];
    int32_t copper = row.i("item_copper");
    if (copper) worth[coins] += copper * count;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) worth[items[i].i()] += counts[i].i(1) * count;
}
const OnCommand recycle(recycleItems,
                        [](Role& role, const std::vector<SlotCount>& slots) { exchange(role, slots, addRecycled); });

void addDecomposed(const Value& row, int32_t count, ItemCounts& worth) {
    const Value &items = row["fj_item"], &counts = row["fj_num"];
    if (items.size()) worth[items[0].i()] += counts[0].i(1) * count;
}
const OnCommand decompose(decomposeItems, [](Role& role, const std::vector<SlotCount>& slots) {
    exchange(role, slots, addDecomposed);
});

// The slots of worn equipment with this id.
std::vector<int32_t> wornSlots(const Bag& bag, int32_t cid) {
    constexpr int32_t lastPart = 11;
    std::vector<int32_t> slots;
    for (int32_t part = 1; part <= lastPart; ++part)
        if (const ItemRecord* piece = bag.worn(part); piece && piece->cid == cid) slots.push_back(piece->seq);
    return slots;
}
// Takes `amount` pieces of an item from the player. If the bag has too few, the others are taken from the equipment
// that he wears.
void spend(Bag& bag, int32_t cid, int64_t amount) {
    int64_t amountInBag = std::min(bag.count(cid), amount);
    bag.spend(cid, amountInBag, Went::Merged);
    auto slots = wornSlots(bag, cid);
    auto missingPieces = static_cast<size_t>(amount - amountInBag);
    slots.resize(missingPieces);  // each slot of equipment has one piece
    for (int32_t seq : slots) bag.take(seq, 1, Went::Merged);
    if (!slots.empty()) bag.changeWorn();
}

// The items and the money that the recipe needs for one piece. Only recipes with less than two items cost money.
std::map<int32_t, int64_t> costsOf(const Value& recipe) {
    const Value &items = recipe["item_id"], &amounts = recipe["amount"];
    std::map<int32_t, int64_t> costs;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) costs[items[i].i()] += amounts[i].i(1);
    if (items.size() >= 2) return costs;
    int32_t priceInIngots = recipe.i("gold");
    if (priceInIngots) costs[ingots] += priceInIngots;
    else costs[coins] += recipe.i("copper");
    return costs;
}

// Makes `count` pieces of an item by its recipe.
const OnCommand make(makeItem, [](Role& role, int32_t kind, int32_t cid, int32_t count) {
    constexpr int32_t mostAtOnce = 999, forHeroes = 1;
    const Value& recipe = table("foundry")[kind][cid];
    bool isCount = count >= 1 && count <= mostAtOnce;
    bool isLevelReached = role.record.lvl >= recipe.i("level");
    bool lacksHeroes = recipe.i("extra_type") == forHeroes && !role.get<Heroes>().joined;
    if (recipe.isNull() || !isCount || !isLevelReached || lacksHeroes) throw Refused{notPossible};

    Bag& bag = role.get<Bag>();
    std::map<int32_t, int64_t> costs = costsOf(recipe);
    for (const auto& [item, amount] : costs)
        if (bag.count(item) + std::ssize(wornSlots(bag, item)) < amount * count) throw Refused{tooFewItems};
    for (const auto& [item, amount] : costs) spend(bag, item, amount * count);
    bag.give(cid, count, Came::Made);
});

}  // namespace crafting
