// Sets of equipment. A player who wears all pieces of a set gets further attributes and skills.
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

// The worn pieces of equipment that can belong to a set.
ItemSuits::Worn wornBy(Role& role) {
    ItemSuits::Worn pieces;
    for (int32_t part = 1; part <= lastPart; ++part) {
        const ItemRecord* item = role.get<Bag>().worn(part);
        auto equip = item ? std::dynamic_pointer_cast<EquipVO>(item->make()) : nullptr;
        if (equip) pieces.push_back(equip);
    }
    return pieces;
}

// The complete sets of a player, as ids of the table "suit". Looking through all sets takes long, so the result is
// stored, and used until he wears other pieces or changes his class.
struct CompleteSets {
    static constexpr bool passes = true;
    std::vector<int32_t> wornWhenCounted;  // the class, the gender and the worn items for which `suits` was counted
    std::set<int32_t> suits;
};
const std::set<int32_t>& completeSetsOf(Role& role, const ItemSuits::Worn& worn) {
    const PlayerRecord& record = role.record;
    auto& [wornWhenCounted, suits] = role.get<CompleteSets>();
    std::vector<int32_t> wornNow{record.faction, record.gender};
    for (const auto& equip : worn) wornNow.push_back(equip->cid);
    if (wornNow == wornWhenCounted) return suits;
    wornWhenCounted = wornNow;
    suits.clear();
    for (const auto& equip : worn)
        if (equip->suit && !EqConst::isShenZhuang(equip->part)) suits.insert(equip->suit);
    // The divine outfit consists of three sets for each class, which have several tiers. divine() returns the best
    // tier.
    for (int32_t column = 0; column < ItemSuits::columns; ++column)
        suits.insert(ItemSuits::divine(column, record.faction, record.gender, worn));
    std::erase_if(suits, [&](int32_t suit) {
        bool isComplete = ItemSuits::isOver(suit, ItemSuits::members(suit, record.gender, worn));
        return !isComplete;
    });
    return suits;
}

// The sets that were complete when the equipment changed last.
struct Sets {
    static constexpr const char* saved = "sets";
    std::vector<int32_t> worn;
};

// Tells the client about each set that the player has just completed.
const OnWear changed([](Role& role) {
    constexpr int32_t divine = 1;
    const std::set<int32_t>& completeSets = completeSetsOf(role, wornBy(role));
    std::vector<int32_t>& knownSets = role.get<Sets>().worn;
    std::vector<int32_t> previousSets = knownSets;
    knownSets.assign(completeSets.begin(), completeSets.end());
    for (int32_t suit : completeSets)
        if (!has(previousSets, suit)) role.send(setCompleted, divine, suit);
});

// The attributes and skills of the player's complete sets, and the attributes that he gets for wearing enough pieces of
// a level.
const OnProperty property([](Role& role) {
    auto worn = wornBy(role);
    std::vector<double> sum(Strength::count);
    for (int32_t suit : completeSetsOf(role, worn)) {
        const Value& row = ItemSuits::row(suit);
        addTo(sum, row["property"]);
        addSkills(sum, row["skill_id"], row["skill_lvl"]);
    }
    for (auto kind : {LevelSuits::Worn, LevelSuits::Divine, LevelSuits::Honour, LevelSuits::Stars})
        addTo(sum, LevelSuits::property(kind, LevelSuits::levelsOf(kind, worn)));
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// A worn pearl adds a share of the attributes that the player's usual equipment has. The medal doesn't count for it.
const OnProperty pearl([](Role& role) {
    constexpr int32_t pearlPart = 53, medalPart = 10, lastUsualPart = 11;
    const Bag& bag = role.get<Bag>();
    std::vector<int32_t> usualPieces;
    for (int32_t part = 1; part <= lastUsualPart; ++part) {
        const ItemRecord* item = bag.worn(part);
        if (item && part != medalPart) usualPieces.push_back(item->cid);
    }
    const ItemRecord* wornPearl = bag.worn(pearlPart);
    return wornPearl ? ItemUtil::pearlShare(wornPearl->cid, usualPieces) : Value();
});

}  // namespace suits
