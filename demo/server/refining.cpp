// Refining (打造): raises the refining level of a worn piece of equipment, which increases its attributes.
#include "Bag.h"
#include "features/forge/crafting/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace refining {

using namespace demo;

// Refines a worn piece by one level, and returns the new level. The table "dazao" has the price of each level.
const OnCommand refine(refineItem, [](Role& role, OwnSlot piece) {
    int32_t seq = piece.told;
    Bag& bag = role.get<Bag>();
    ItemRecord equip = bag.at(seq);
    const Value& next = table("dazao")[equip.cid][equip.reglvl];
    if (!SequenceUtil::isBodySeq(seq) || next.isNull()) throw Refused{Texts::conditionsNotMet};
    bag.spend(next.i("sub_item"), next.i("sub_num"));
    ++equip.reglvl;
    bag.change(equip);
    for (auto run : OnWear::all()) run(role);  // recounts the player's attributes, among other things
    return equip.reglvl;
});

// Returns the attributes that the player gains from refined equipment: each piece that he wears adds a percentage of
// its usual attributes. The special attributes, which stand behind the usual ones, aren't increased.
const OnProperty property([](Role& role) {
    constexpr size_t usualAttributes = 13;
    constexpr int32_t lastPart = 99;
    Value sum;
    for (int32_t part = 1; part <= lastPart; ++part) {
        const ItemRecord* item = role.get<Bag>().worn(part);
        if (!item) continue;
        const Value& level = table("dazao")[item->cid][item->reglvl - 1];
        if (level.isNull()) continue;
        auto attributes = table("item")[item->cid]["property"].items();
        auto end = attributes.begin() + std::min(attributes.size(), usualAttributes);
        std::vector<Value> increased(attributes.begin(), end);
        MoreUtil::addPro(sum, MoreUtil::times(increased, level.d("shuxing_rate") / 100));
    }
    return sum;
});

}  // namespace refining
