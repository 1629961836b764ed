// The rules for spirits that scripts can call.
#include "base/lists.h"
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

using Piece = NewYuanShenGan::Piece;
using Asked = std::shared_ptr<const EquipVO>;  // null if the script passes none

NewYuanShenGan& spirits() { return session<NewYuanShenGan>(); }

// Whether a rule is true for a spirit, and whether it is for any of the spirits that are worn on these parts.
template <bool (NewYuanShenGan::*rule)(const EquipVO& piece) const> bool passes(Asked piece) {
    // The null check has to come first, because the rule takes a reference to the piece. A script
    // that passes none gets false.
    return piece && (spirits().*rule)(*piece);
}
template <bool (NewYuanShenGan::*rule)(const EquipVO& piece) const> bool anyPasses(std::vector<int32_t> parts) {
    // A part without a worn spirit gives null, which `passes` counts as false, so the list may
    // contain empty parts.
    return any(parts, [](int32_t part) { return passes<rule>(spirits().wornOn(part)); });
}
// A group of worn spirits gives a bonus, its resonance, which grows in tiers. Returns the attributes of the highest
// tier that the player has reached, or an empty list if he hasn't reached any.
template <Spirits::Resonance kind> Value tierOf(int32_t, size_t group) {
    // `group` is an index that starts at 0, and this check protects the lookup in `groups()`
    // below. The first argument has no name because nothing here depends on it.
    if (group >= spirits().groups().size()) return Value::list();
    const Value& tiers = Spirits::tiers(kind, group);
    Spirits::Worn members = Spirits::membersOf(spirits().groups()[group], spirits().wornSpirits());
    int reached = Spirits::reached(kind, tiers, members);
    // `reached` is an index into `tiers`, and a negative number means that no tier is reached. So
    // 0 returns the attributes of the first tier, and -1 an empty list.
    return reached < 0 ? Value::list() : tiers[reached]["property"];
}

struct YSData {
    int32_t part = 0, wcid = 0, xinglvl = 0, lvl = 0, exps = 0;
};
const OfferRecord<YSData> pieceRecord;
// A rule that scripts call by another name, on the class or on its one object.
struct NamedRule {
    // Offers the same rule twice: "sligeGan" becomes "NewYuanShenGan.sligeGan" on the class and
    // plain "sligeGan" on the object. Both offers are locals, so they must take effect in their
    // constructors.
    template <class F> NamedRule(const char* name, F rule) {
        const OfferAs ofClass("NewYuanShenGan." + std::string(name), rule);
        const OfferMember ofObject(name, rule);
    }
};
// Scripts know only the strings. A C++ method can be renamed freely, but a changed string breaks
// the scripts that call it.
const NamedRule namedRules[] = {
    {"getPartArr", &NewYuanShenGan::groups},
    {"getBossType", &NewYuanShenGan::groupNumber},
    {"getPartEquip", &NewYuanShenGan::wornOn},
    {"isChuanDai", &NewYuanShenGan::hasBetter},
    {"chuanType", &NewYuanShenGan::hasBetterInGroup},
    {"sligeGan", &NewYuanShenGan::hasBetterFor},
    {"isLevelUp", &NewYuanShenGan::canRaiseAnyLevel},
    {"isShowXing", &NewYuanShenGan::canAddAnyStar},
    {"chuanChenGanBo", &NewYuanShenGan::canAnyInherit},
    {"showZuoLisGan", &NewYuanShenGan::canImproveGroup},
    {"TihuanDateArr", &NewYuanShenGan::bestCarried},
};
// Returns a copy of the list, so adding to it doesn't change the chosen material. Scripts replace
// the material through "GlobalVar.arrYuanData=".
const OfferProperty materialProperty("arrYuanData", [](NewYuanShenGan& rules) { return rules.chosenMaterial; });
// A name that ends in "=" sets the value that the same name without it reads. "getPartYuanObj"
// doesn't ask for a row below 1: the group number 0 gives row 1, and 3 gives row 3.
const OfferAs moreRules[] = {
    {"NewYuanShenGan.getYuanObj", [] { return table("equip_illustrations"); }},
    {"NewYuanShenGan.getYuanData", [] { return table("equip_illustrations"); }},
    {"NewYuanShenGan.getYuanRefine", [] { return table("equip_illustrations_refine"); }},
    {"NewYuanShenGan.getYuanLevel", [] { return table("equip_illustrations_level"); }},
    {"NewYuanShenGan.getYuanInherit", [] { return table("equip_illustrations_inherit"); }},
    {"NewYuanShenGan.getItemB", [](int32_t cid) { return table("item")[cid]; }},
    {"NewYuanShenGan.getItemPinZhi", [](int32_t cid) { return table("item")[cid].i("color"); }},
    {"NewYuanShenGan.getBtnType", [] { return rowIds(table("equip_illustrations")); }},
    {"NewYuanShenGan.getItemPar",
     [](int32_t part) -> std::optional<NewYuanShenGan::Parts> {
         const auto* group = spirits().groupOf(part);
         // A part outside all groups gives no value instead of an empty list.
         return group ? std::optional(*group) : std::nullopt;
     }},
    {"NewYuanShenGan.getPartYuanObj",
     [](int32_t part) { return table("equip_illustrations")[std::max(spirits().groupNumber(part), 1)]; }},
    {"NewYuanShenGan._isChuanD", Told{[] { return spirits().hasBetter(); }}},
    {"NewYuanShenGan._isXingb", Told{[] { return spirits().canAddAnyStar(); }}},
    {"NewYuanShenGan.isEquipUp", passes<&NewYuanShenGan::canRaiseLevel>},
    {"NewYuanShenGan.isNumb", passes<&NewYuanShenGan::canAddStar>},
    {"NewYuanShenGan.singleChuanChen", passes<&NewYuanShenGan::hasHeir>},
    {"NewYuanShenGan.zuheShenji", anyPasses<&NewYuanShenGan::canRaiseLevel>},
    {"NewYuanShenGan.zuheShenXing", anyPasses<&NewYuanShenGan::canAddStar>},
    {"NewYuanShenGan.getLevelPro", tierOf<Spirits::OfLevels>},
    {"NewYuanShenGan.getPinzhiPro", tierOf<Spirits::OfQualities>},
    {"NewYuanShenGan.isChuanChen",
     [](int32_t, Piece piece, bool toast) { return piece && spirits().enterInheritance(piece, toast); }},
    {"NewYuanShenGan.chuanArr",
     Told{[] { return std::vector(spirits().inheritance.begin(), spirits().inheritance.end()); }}},
    {"NewYuanShenGan.chuanArr=",
     [](std::vector<std::optional<Piece>> pair) {
         // Scripts may pass a list of any length, but both places are read below. One piece
         // becomes that piece and null, an empty list clears both places, and a third piece is
         // dropped.
         pair.resize(2);
         spirits().inheritance = {pair[0].value_or(nullptr), pair[1].value_or(nullptr)};
     }},
    {"GlobalVar.arrYuanData", &NewYuanShenGan::chosenMaterial},
    {"GlobalVar.arrYuanData=", [](std::vector<Piece> pieces) { spirits().chosenMaterial = pieces; }},
    {"NewYuanShenShuXing.getAllProArr",
     [] {
         Value property = Spirits::ofPieces(spirits().wornSpirits(), myself().faction);
         // Scripts get an empty list instead of null, as they do from `tierOf`.
         return property.isNull() ? Value::list() : property;
     }},
    {"YuanShengPanel.btnName", Told{[] {
         // The size of the list is also the index of the next group. With three groups it asks for
         // the names 0, 1 and 2, and then stops.
         std::vector<std::string> names;
         while (names.size() < spirits().groups().size()) names.push_back(NewYuanShenGan::groupName(names.size()));
         return names;
     }}},
};

}  // namespace
