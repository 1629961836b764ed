// What belongs together brings more than each piece by itself.
#include "Bag.h"
#include "base/lists.h"
#include "features/tooltips/messages.h"
#include "Fighter.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemSuits.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"

#include <set>

namespace suits {

using namespace demo;

constexpr int32_t lastPart = 99;

ItemSuits::Worn wornBy(Role& role) {
    ItemSuits::Worn all;
    for (int32_t part = 1; part <= lastPart; ++part)
        if (const ItemRecord* item = role.get<Bag>().worn(part))
            if (auto equip = std::dynamic_pointer_cast<EquipVO>(item->make())) all.push_back(equip);
    return all;
}

// Rows of the table "suit". All of them are looked through only when something else is worn than the last time.
struct Whole {
    static constexpr bool passes = true;
    std::vector<int32_t> by;
    std::set<int32_t> suits;
};
const std::set<int32_t>& wholeOf(Role& role, const ItemSuits::Worn& worn) {
    const PlayerRecord& record = role.record;
    auto& [by, suits] = role.get<Whole>();
    std::vector<int32_t> before = std::exchange(by, {record.faction, record.gender});
    for (const auto& equip : worn) by.push_back(equip->cid);
    if (by == before) return suits;
    suits.clear();
    for (const auto& equip : worn)
        if (equip->suit && !EqConst::isShenZhuang(equip->part)) suits.insert(equip->suit);
    for (int32_t column = 0; column < ItemSuits::columns; ++column)
        suits.insert(ItemSuits::divine(column, record.faction, record.gender, worn));
    std::erase_if(
        suits, [&](int32_t suit) { return !ItemSuits::isOver(suit, ItemSuits::members(suit, record.gender, worn)); });
    return suits;
}

struct Sets {
    static constexpr const char* saved = "sets";
    std::vector<int32_t> worn;
};

const OnWear changed([](Role& role) {
    constexpr int32_t divine = 1;
    const std::set<int32_t>& now = wholeOf(role, wornBy(role));
    auto before = std::exchange(role.get<Sets>().worn, {now.begin(), now.end()});
    for (int32_t suit : now)
        if (!has(before, suit)) role.send(setCompleted, divine, suit);
});

const OnProperty property([](Role& role) {
    auto worn = wornBy(role);
    std::vector<double> sum(Strength::count);
    for (int32_t suit : wholeOf(role, worn)) {
        const Value& row = ItemSuits::row(suit);
        addTo(sum, row["property"]);
        addSkills(sum, row["skill_id"], row["skill_lvl"]);
    }
    for (auto kind : {LevelSuits::Worn, LevelSuits::Divine, LevelSuits::Honour, LevelSuits::Stars})
        addTo(sum, LevelSuits::property(kind, LevelSuits::levelsOf(kind, worn)));
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// A pearl takes part in what is worn with it.
const OnProperty pearl([](Role& role) {
    constexpr int32_t pearl = 53, medal = 10, lastPlace = 11;
    const Bag& bag = role.get<Bag>();
    std::vector<int32_t> worn;
    for (int32_t part = 1; part <= lastPlace; ++part)
        if (const ItemRecord* item = bag.worn(part); item && part != medal) worn.push_back(item->cid);
    const ItemRecord* own = bag.worn(pearl);
    return own ? ItemUtil::pearlShare(own->cid, worn) : Value();
});

}  // namespace suits
