// Taking things apart, and making others of them.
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

constexpr int32_t coins = 4, notThese = 215450, tooFew = -1403;

const Value& rowOf(int32_t cid) { return table("item")[cid]; }

// What they are worth comes in one sum. Equipment may go right out of the treasury.
using Worth = std::map<int32_t, int32_t>;  // counts of items
void exchange(Role& role, const std::vector<SlotCount>& slots, void (*worth)(const Value& row, int32_t count, Worth&)) {
    Bag& bag = role.get<Bag>();
    for (const SlotCount& slot : slots) {
        int32_t seq = usualSlot(role, slot.id), container = SequenceUtil::GetType(seq);
        bool isInBag = container == SequenceUtil::sBag || container == SequenceUtil::sbaozang;
        Worth one;
        worth(rowOf(bag.at(seq).cid), 1, one);
        if (!isInBag || one.empty()) throw Refused{notThese};
    }
    Worth all;
    for (const ItemRecord& item : bag.take(slots, Went::Silent)) worth(rowOf(item.cid), item.counts, all);
    std::vector<Value> items, counts;
    for (auto [cid, count] : all) {
        items.push_back(cid);
        counts.push_back(count);
    }
    bag.reward(items, counts, Came::Found);
}

const OnCommand recycle(recycleItems, [](Role& role, const std::vector<SlotCount>& slots) {
    exchange(role, slots, [](const Value& row, int32_t count, Worth& all) {
        if (row.i("item_copper")) all[coins] += row.i("item_copper") * count;
        for (int i = 0; i < static_cast<int>(row["hs_item"].size()); ++i)
            all[row["hs_item"][i].i()] += row["hs_num"][i].i(1) * count;
    });
});

const OnCommand decompose(decomposeItems, [](Role& role, const std::vector<SlotCount>& slots) {
    exchange(role, slots, [](const Value& row, int32_t count, Worth& all) {
        if (row["fj_item"].size()) all[row["fj_item"][0].i()] += row["fj_num"][0].i(1) * count;
    });
});

// What he wears counts as well, and goes last.
std::vector<int32_t> wornOf(const Bag& bag, int32_t cid) {
    constexpr int32_t lastPart = 11;
    std::vector<int32_t> slots;
    for (int32_t part = 1; part <= lastPart; ++part)
        if (const ItemRecord* piece = bag.worn(part); piece && piece->cid == cid) slots.push_back(piece->seq);
    return slots;
}
void spend(Bag& bag, int32_t cid, int64_t amount) {
    int64_t packed = std::min(bag.count(cid), amount);
    bag.spend(cid, packed, Went::Merged);
    auto worn = wornOf(bag, cid);
    worn.resize(static_cast<size_t>(amount - packed));
    for (int32_t seq : worn) bag.take(seq, 1, Went::Merged);
    if (!worn.empty()) bag.changeWorn();
}

const OnCommand make(makeItem, [](Role& role, int32_t kind, int32_t cid, int32_t count) {
    Bag& bag = role.get<Bag>();
    const Value& recipe = table("foundry")[kind][cid];
    bool isForHeroes = recipe.i("extra_type") == 1;  // who are of his level
    if (recipe.isNull() || count < 1 || count > 999 || recipe.i("level") > role.record.lvl ||
        (isForHeroes && !role.get<Heroes>().joined))
        throw Refused{notThese};
    std::map<int32_t, int64_t> needs;
    for (size_t i = 0; i < recipe["item_id"].size(); ++i)
        needs[recipe["item_id"].items()[i].i()] += recipe["amount"][static_cast<int64_t>(i)].i(1);
    if (recipe["item_id"].size() < 2)
        needs[recipe.i("gold") ? 1 : 4] += recipe.i("gold") ? recipe.i("gold") : recipe.i("copper");
    for (const auto& [need, amount] : needs)
        if (bag.count(need) + std::ssize(wornOf(bag, need)) < amount * count) throw Refused{tooFew};
    for (const auto& [need, amount] : needs) spend(bag, need, amount * count);  // which may make room for it
    bag.give(cid, count, Came::Made);
});

}  // namespace crafting
