// What scripts ask the rules of spirit equipment, and its small windows.
#include "base/lists.h"
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

using Piece = NewYuanShenGan::Piece;
using Asked = std::shared_ptr<const EquipVO>;  // there may be none

NewYuanShenGan& spirits() { return session<NewYuanShenGan>(); }

template <bool (NewYuanShenGan::*test)(const EquipVO& piece) const> bool passes(Asked piece) {
    return piece && (spirits().*test)(*piece);
}
template <bool (NewYuanShenGan::*test)(const EquipVO& piece) const> bool anyPasses(std::vector<int32_t> parts) {
    return any(parts, [](int32_t part) { return passes<test>(spirits().getPartEquip(part)); });
}
template <Spirits::Resonance kind> Value tierOf(int32_t, size_t group) {
    if (group >= spirits().getPartArr().size()) return Value::list();
    const Value& tiers = Spirits::tiers(kind, group);
    int tier =
        Spirits::reached(kind, tiers, Spirits::membersOf(spirits().getPartArr()[group], spirits().wornSpirits()));
    return tier < 0 ? Value::list() : tiers[tier]["property"];
}

struct YSData {
    int32_t part = 0, wcid = 0, xinglvl = 0, lvl = 0, exps = 0;
};
const OfferRecord<YSData> pieceRecord;
const Offer<&NewYuanShenGan::getPartArr, &NewYuanShenGan::getBossType, &NewYuanShenGan::getPartEquip,
            &NewYuanShenGan::isChuanDai, &NewYuanShenGan::chuanType, &NewYuanShenGan::sligeGan,
            &NewYuanShenGan::isLevelUp, &NewYuanShenGan::isShowXing, &NewYuanShenGan::chuanChenGanBo,
            &NewYuanShenGan::showZuoLisGan, &NewYuanShenGan::TihuanDateArr>
    rulesForScripts;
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
         const auto* group = spirits().getItemPar(part);
         return group ? std::optional(*group) : std::nullopt;
     }},
    {"NewYuanShenGan.getPartYuanObj",
     [](int32_t part) { return table("equip_illustrations")[std::max(spirits().getBossType(part), 1)]; }},
    {"NewYuanShenGan._isChuanD", Told{[] { return spirits().isChuanDai(); }}},
    {"NewYuanShenGan._isXingb", Told{[] { return spirits().isShowXing(); }}},
    {"NewYuanShenGan.isEquipUp", passes<&NewYuanShenGan::isEquipUp>},
    {"NewYuanShenGan.isNumb", passes<&NewYuanShenGan::isNumb>},
    {"NewYuanShenGan.singleChuanChen", passes<&NewYuanShenGan::singleChuanChen>},
    {"NewYuanShenGan.zuheShenji", anyPasses<&NewYuanShenGan::isEquipUp>},
    {"NewYuanShenGan.zuheShenXing", anyPasses<&NewYuanShenGan::isNumb>},
    {"NewYuanShenGan.getLevelPro", tierOf<Spirits::OfLevels>},
    {"NewYuanShenGan.getPinzhiPro", tierOf<Spirits::OfQualities>},
    {"NewYuanShenGan.isChuanChen",
     [](int32_t, Piece piece, bool toast) { return piece && spirits().isChuanChen(piece, toast); }},
    {"NewYuanShenGan.chuanArr", Told{[] { return std::vector(spirits().chuanArr.begin(), spirits().chuanArr.end()); }}},
    {"NewYuanShenGan.chuanArr=",
     [](std::vector<std::optional<Piece>> pair) {
         pair.resize(2);
         spirits().chuanArr = {pair[0].value_or(nullptr), pair[1].value_or(nullptr)};
     }},
    {"GlobalVar.arrYuanData=", [](std::vector<Piece> pieces) { spirits().arrYuanData = pieces; }},
    {"NewYuanShenShuXing.getAllProArr",
     [] {
         Value all = Spirits::ofPieces(spirits().wornSpirits(), myself().faction);
         return all.isNull() ? Value::list() : all;
     }},
    {"YuanShengPanel.btnName", Told{[] {
         std::vector<std::string> names;
         while (names.size() < spirits().getPartArr().size()) names.push_back(NewYuanShenGan::groupName(names.size()));
         return names;
     }}},
};

}  // namespace
