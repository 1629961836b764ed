#include "gamedata/ItemSuits.h"

#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "script/Offer.h"

#include <ranges>

namespace {

// Ordinary members are themselves. Of the others a better one of the same kind counts as well.
bool isSuit(const EquipVO& member, const EquipVO& worn) {
    bool isAsGood = worn.jielvl >= member.jielvl;
    if (member.type == 102 || EqConst::islunhui(member.part))
        return isAsGood && (worn.type == member.type || EqConst::islunhui(worn.part));
    if (member.type == 101) return isAsGood && worn.type == member.type;
    bool isRaised = EqConst::isShenZhuang(member.part) || EqConst::isHunZhuang(member.part);
    return isRaised ? isAsGood : worn.cid == member.cid;
}
const OfferAs memberOfScript("TooTipsUtil.isSuit", [](int32_t member, std::shared_ptr<const EquipVO> worn) {
    return worn && isSuit(EquipVO(member), *worn);
});

}  // namespace

const Value& ItemSuits::row(int32_t suit) { return table("suit")[suit][0]; }

std::vector<ItemSuits::Member> ItemSuits::members(int32_t suit, int32_t sex, const Worn& worn) {
    std::vector<EquipVO> wanted;
    for (const Value& cid : row(suit)["name"].items())
        if (EquipVO member(cid.i()); !member.name.empty() && (!member.sex || member.sex == sex))
            wanted.push_back(member);
    std::vector<Member> all;
    Worn left = worn;  // a piece is one of them, whatever else it would fit for
    for (const EquipVO& member : std::views::reverse(wanted)) {
        auto piece = std::ranges::find_if(
            left, [&](const auto& one) { return one && one->part == member.part && isSuit(member, *one); });
        bool isWorn = piece != left.end();
        if (isWorn) piece->reset();
        all.push_back({member.name, isWorn});
    }
    std::ranges::reverse(all);
    return all;
}

bool ItemSuits::isOver(int32_t suit, const std::vector<Member>& members) {
    return !row(suit).isNull() && std::ranges::count_if(members, &Member::worn) >= row(suit).i("num");
}

int32_t ItemSuits::divine(int32_t column, int32_t faction, int32_t sex, const Worn& worn) {
    const Value& tiers = table("fight_sundry")[20][faction - 1];
    int32_t best = tiers[0][column].i();
    for (const Value& tier : tiers.items())
        if (int32_t suit = tier[column].i(); isOver(suit, members(suit, sex, worn))) best = suit;
    return best;
}
