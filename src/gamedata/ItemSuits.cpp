#include "gamedata/ItemSuits.h"

#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "script/Offer.h"

#include <ranges>

namespace {

// Whether a worn piece counts as this member of a set. In most sets it must be the very piece. In sets for the second
// and third class, for reincarnation, and of divine and soul equipment, a piece of the same or a higher tier also
// counts.
bool isSuit(const EquipVO& member, const EquipVO& worn) {
    constexpr int32_t ofSecondClass = 101, ofThirdClass = 102;  // types of items
    bool isAsGood = worn.jielvl >= member.jielvl;
    if (member.type == ofThirdClass || EqConst::islunhui(member.part))
        return isAsGood && (worn.type == member.type || EqConst::islunhui(worn.part));
    if (member.type == ofSecondClass) return isAsGood && worn.type == member.type;
    bool hasTiers = EqConst::isShenZhuang(member.part) || EqConst::isHunZhuang(member.part);
    return hasTiers ? isAsGood : worn.cid == member.cid;
}
const OfferAs memberOfScript("TooTipsUtil.isSuit", [](int32_t member, std::shared_ptr<const EquipVO> worn) {
    return worn && isSuit(EquipVO(member), *worn);
});

}  // namespace

const Value& ItemSuits::row(int32_t suit) { return table("suit")[suit][0]; }

std::vector<ItemSuits::Member> ItemSuits::members(int32_t suit, int32_t sex, const Worn& worn) {
    std::vector<EquipVO> pieces;
    std::vector<Member> members;
    for (const Value& cid : row(suit)["name"].items()) {
        EquipVO piece(cid.i());
        bool isForGender = !piece.sex || piece.sex == sex;
        if (piece.name.empty() || !isForGender) continue;
        pieces.push_back(piece);
        members.push_back({.name = piece.name});
    }
    // A worn piece counts for only one member of the set. If it fits several, it counts for the last one in the table.
    Worn uncounted = worn;
    for (size_t i = pieces.size(); i-- > 0;) {
        auto match = std::ranges::find_if(uncounted, [&](const auto& candidate) {
            return candidate && candidate->part == pieces[i].part && isSuit(pieces[i], *candidate);
        });
        if (match == uncounted.end()) continue;
        members[i].worn = true;
        match->reset();
    }
    return members;
}

bool ItemSuits::isOver(int32_t suit, const std::vector<Member>& members) {
    return !row(suit).isNull() && std::ranges::count_if(members, &Member::worn) >= row(suit).i("num");
}

int32_t ItemSuits::divine(int32_t column, int32_t faction, int32_t sex, const Worn& worn) {
    const Value& tiers = table("fight_sundry")[20][faction - 1];
    int32_t best = tiers[0][column].i();
    for (const Value& tier : tiers.items()) {
        int32_t suit = tier[column].i();
        if (isOver(suit, members(suit, sex, worn))) best = suit;
    }
    return best;
}
