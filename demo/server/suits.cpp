#include "Bag.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemSuits.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"

#include <set>

namespace suits {

using namespace demo;

constexpr int32_t lastPart = 99;

// What belongs together brings more than each piece by itself.
const OnProperty property([](Role& role) {
    std::vector<std::shared_ptr<EquipVO>> worn;
    std::set<int32_t> suits;
    for (int32_t part = 1; part <= lastPart; ++part) {
        const ItemRecord* item = role.get<Bag>().worn(part);
        auto equip = item ? std::dynamic_pointer_cast<EquipVO>(item->make()) : nullptr;
        if (!equip) continue;
        worn.push_back(equip);
        if (equip->suit && !EqConst::isShenZhuang(part)) suits.insert(equip->suit);
    }
    const PlayerRecord& record = role.record;
    for (int32_t column = 0; column < ItemSuits::columns; ++column)
        suits.insert(ItemSuits::divine(column, record.faction, record.gender, worn));
    Value sum;
    for (int32_t suit : suits)
        if (ItemSuits::isOver(suit, ItemSuits::members(suit, record.gender, worn)))
            MoreUtil::addPro(sum, ItemSuits::row(suit)["property"]);
    for (auto kind : {LevelSuits::Worn, LevelSuits::Divine, LevelSuits::Honour, LevelSuits::Stars})
        MoreUtil::addPro(sum, LevelSuits::property(kind, LevelSuits::levelsOf(kind, worn)));
    return sum;
});

// A pearl takes part in what is worn with it.
const OnProperty pearl([](Role& role) {
    constexpr int32_t pearl = 53, medal = 10, lastPlace = 11;
    const Bag& bag = role.get<Bag>();
    std::vector<std::string> worn;
    for (int32_t part = 1; part <= lastPlace; ++part)
        if (const ItemRecord* item = bag.worn(part); item && part != medal) worn.push_back(std::to_string(item->cid));
    const ItemRecord* own = bag.worn(pearl);
    return own ? ItemUtil::pearlShare(std::to_string(own->cid), worn) : Value();
});

}  // namespace suits
