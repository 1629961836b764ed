#include "Bag.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"

using namespace demo;

namespace {

constexpr int32_t lastPart = 99;

// What belongs together brings more than each piece by itself.
const OnProperty property([](Role& role) {
    std::vector<std::shared_ptr<EquipVO>> worn;
    std::map<int32_t, int32_t> members;
    for (int32_t part = 1; part <= lastPart; ++part) {
        const ItemRecord* item = role.get<Bag>().worn(part);
        auto equip = item ? std::dynamic_pointer_cast<EquipVO>(item->make()) : nullptr;
        if (!equip) continue;
        worn.push_back(equip);
        if (equip->suit) ++members[equip->suit];
    }
    Value sum;
    for (const auto& [suit, count] : members)
        if (const Value& row = table("suit")[suit][0]; count >= row.i("num")) MoreUtil::addPro(sum, row["property"]);
    for (auto kind : {LevelSuits::Worn, LevelSuits::Divine, LevelSuits::Honour, LevelSuits::Stars})
        MoreUtil::addPro(sum, LevelSuits::property(kind, LevelSuits::levelsOf(kind, worn)));
    return sum;
});

}  // namespace
