#include "Bag.h"
#include "features/forge/crafting/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"

namespace refining {

using namespace demo;

constexpr int32_t notThis = -2222;

// What is worn is made finer.
const OnCommand refine(refineItem, [](Role& role, OwnSlot piece) {
    int32_t seq = piece.told;
    Bag& bag = role.get<Bag>();
    ItemRecord equip = bag.at(seq);
    const Value& next = table("dazao")[equip.cid][equip.reglvl];
    if (!SequenceUtil::isBodySeq(seq) || next.isNull()) throw Refused{notThis};
    bag.spend(next.i("sub_item"), next.i("sub_num"));
    ++equip.reglvl;
    bag.change(equip);
    for (auto run : OnWear::all()) run(role);
    return equip.reglvl;
});

// Special attributes don't grow with the others.
const OnProperty property([](Role& role) {
    constexpr size_t firstSpecial = 13;
    constexpr int32_t lastPart = 99;
    Value sum;
    for (int32_t part = 1; part <= lastPart; ++part) {
        const ItemRecord* item = role.get<Bag>().worn(part);
        if (!item) continue;
        const Value& level = table("dazao")[item->cid][item->reglvl - 1];
        if (level.isNull()) continue;
        auto all = table("item")[item->cid]["property"].items();
        std::vector<Value> plain(all.begin(), all.begin() + std::min(all.size(), firstSpecial));
        MoreUtil::addPro(sum, MoreUtil::times(plain, level.d("shuxing_rate") / 100));
    }
    return sum;
});

}  // namespace refining
