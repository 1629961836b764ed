#include "features/tooltips/EqTipsProView.h"

#include "features/character/holyspirit/ShengLingControl.h"
#include "features/forge/crafting/DaZaoDatas.h"
#include "features/forge/washing/XiLianMange.h"
#include "features/tooltips/suits.h"
#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Spirits.h"
#include "gamedata/Strength.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "gamedata/XinHuoDongGanS.h"
#include "gamedata/ZhuLingData.h"
#include "screens/hooks.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "tips_baoshiUI.h"

namespace {

constexpr int firstSpecial = 13;  // attributes from here on stand by themselves
constexpr uint32_t usual = 0xB8A085;
constexpr int shieldPart = 24;
constexpr int32_t sureHit = 103503003;  // a weapon of legend that does what it does every time

std::vector<Attribute> listed(const Value& property) { return getNeedProArr(property, 0, true, false); }

std::string nameOf(int attribute, const EquipVO& item) {
    if (int artifact = EqTipsProView::artifact(item.cid); attribute >= firstSpecial && artifact >= 0)
        return languageList(215528, artifact) + ":";
    return (attribute == Strength::InnerForce && item.part == shieldPart ? language(215410)
                                                                         : attributeName(attribute)) +
           ":";
}

void addStones(TipRows& rows, int32_t count) {
    auto& row = rows.add<tips_baoshiUI>();
    for (int32_t i = 0; i < std::min<int32_t>(count, std::size(row.img_)); ++i) row.img_[i]->skin("png.comp.baoshi_2");
}

// Behind each number of the piece stands what was made of it, and what its place adds.
void addOwn(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared) {
    bool isSpirit = Spirits::isPart(item.part);
    if (isSpirit) rows.addLine({"等级:", std::to_string(item.lucky)});
    Value property = isSpirit ? Spirits::ofPieces({{item.cid, item.part, item.lucky, item.reglvl}}, myself().faction)
                              : getproperArrByFac(item.property);
    Value more = MoreUtil::times(property, DaZaoDatas::getDaZaoNum(item.cid, item.reglvl));
    if (place.awakened > 0) MoreUtil::addPro(more, ItemUtil::awakened(property, item.part, place.awakened));
    auto gained = listed(more);
    bool isSpecial = false;
    int32_t count = 0;
    for (const Attribute& attribute : listed(property)) {
        if (attribute.part >= firstSpecial && !std::exchange(isSpecial, true)) count = 0;
        if (!count++) rows.addTitle(isSpecial ? language(10098) : "基础属性");
        ProView::Line line{nameOf(attribute.part, item), attribute.value};
        if (!isSpecial && any(gained, [&](const Attribute& one) { return one.part == attribute.part; }))
            line.otherPro =
                colored(Color::GREEN_S, Html::of("&nbsp;+(" + getProNameValue(attribute.part, gained) + ")"));
        rows.addLine(line).setColor(isSpecial ? Color::RED : usual);
    }
    auto addSpecial = [&](const ProView::Line& line) {
        if (!std::exchange(isSpecial, true)) rows.addTitle(language(10098));
        rows.addLine(line).setColor(Color::RED);
    };
    if (item.cid == sureHit && EqTipsProView::artifact(item.cid) >= 0) addSpecial({nameOf(firstSpecial, item), "100%"});
    if (!item.lucky || isSpirit) return;
    bool isBetter = compared && compared->lucky < item.lucky;
    addSpecial({nameOf(Strength::Luck, item), std::to_string(item.lucky), {}, isBetter});
}

// The lowest of all places counts for the set.
int32_t lowestSpirit(const UsData& wearer) {
    int32_t lowest = INT32_MAX;
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        if (index != ShengLingControl::without) lowest = std::min(lowest, spiritAt(index, wearer));
    return lowest;
}
bool isDressedForSpirits(const UsData& wearer) {
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        if (index != ShengLingControl::without && !wearer.wornAt(index)) return false;
    return true;
}
void addSpiritSet(TipRows& rows, const WornPlace& place) {
    int32_t lowest = lowestSpirit(*place.wearer), level = std::max(lowest, 1);
    rows.addTitle("圣灵套装");
    rows.addText("全身圣灵到达圣灵: " + std::to_string(level)).color(lowest >= level ? Color::WHITE : Color::GRAY);
    const Value *row = &ShengLingControl::rowOf(level), &first = ShengLingControl::rowOf(1)["taozhuang_lvl"][0];
    bool isActive = (*row)["skill_id"].size() > 0 && isDressedForSpirits(*place.wearer);
    if (!(*row)["skill_id"].size()) row = &ShengLingControl::rowOf(first.i());
    for (size_t i = 0; i < (*row)["skill_id"].size(); ++i)
        rows.addText(skillText((*row)["skill_id"].items()[i].i(), (*row)["skill_lvl"].items()[i].i()))
            .color(isActive ? Color::WHITE : Color::GRAY);
}

void addSpirit(TipRows& rows, const EquipVO& item, const WornPlace& place) {
    double share = ShengLingControl::rowOf(place.spirit)["add_rate"][place.index - 1].d() / 100;
    rows.addTitle("圣灵属性");
    for (const Attribute& attribute : listed(MoreUtil::times(getproperArrByFac(item.property), share)))
        rows.addLine({nameOf(attribute.part, item), attribute.value});
    addSpiritSet(rows, place);
}

void addInfused(TipRows& rows, const WornPlace& place) {
    if (place.infused.empty()) return;
    rows.addTitle("注灵属性");
    rows.addText(ZhuLingData::getZhulingTextByArr(place.infused));
}

// A pearl is worth as much as what is worn with it.
int32_t pearlRate(const EquipVO& item) {
    constexpr int32_t pearl = 53;
    return item.part == pearl ? table("baozhu")[item.cid].i("rate") : 0;
}
void addPearl(TipRows& rows, const EquipVO& item) {
    if (int32_t rate = pearlRate(item)) rows.addLine({language(215467) + ":", shortPercent(rate)});
}
void addPearlShare(TipRows& rows, const EquipVO& item) {
    constexpr int32_t medal = 10, lastPart = 11;
    if (!pearlRate(item)) return;
    std::vector<int32_t> worn;
    for (const auto& piece : session<ItemDataManager>().getEQarrByIndex(0))
        if (piece && piece->part <= lastPart && piece->part != medal) worn.push_back(piece->cid);
    rows.addTitle("实际属性");
    rows.addProperty(ItemUtil::pearlShare(item.cid, worn), item.job);
}

void addCrafting(TipRows& rows, const EquipVO& item) {
    int32_t level = 0;
    for (const Value& row : DaZaoDatas::levelsOf(item).items()) {
        if (!level++) rows.addTitle("打造属性");
        rows.addLine({language(215479, level), language(215480, row.i("shuxing_rate"))}, level <= item.reglvl);
    }
}

void addEnhancement(TipRows& rows, const WornPlace& place) {
    if (place.reglvl <= 0) return;
    rows.addTitle("强化 +" + std::to_string(place.reglvl));
    rows.addProperty(ItemUtil::enhancedProperty(place.index, place.reglvl, place.wearer->faction), 0);
}

std::vector<ProView::Line> getXiLianPartValue(const std::vector<Washed>& all, int32_t rate) {
    std::vector<ProView::Line> lines;
    for (const Washed& washed : all) {
        bool isWhole = XiLianMange::BaiFenBi(washed.part) || XiLianMange::WeiYiArr(washed.part);
        int32_t value = isWhole ? washed.value : washed.value * rate / 100;
        lines.push_back({XiLianMange::nameOf(washed.part) + ":", XiLianMange::valueOf(washed.part, value)});
    }
    return lines;
}
void addWashed(TipRows& rows, const EquipVO& item, const WornPlace& place) {
    int32_t rate = table("item")[item.cid].i("xilian_rate");
    if (rate <= 0 || place.washed.empty() || place.washed[0].value <= 0) return;
    rows.addTitle(language(215268));
    for (const ProView::Line& line : getXiLianPartValue(place.washed, rate)) rows.addLine(line);
}

}  // namespace

int EqTipsProView::artifact(int32_t cid) {
    int place = 0;
    for (const Value& row : table("other_activity")[XinHuoDongGanS::shenqiZuLing2Id].items()) {
        if (std::ranges::count(row["special_condition_desc"].view(), ',') < 2) continue;
        if (row.i("get_condition1") == cid) return place;
        ++place;
    }
    return -1;
}

void EqTipsProView::setData(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared) {
    if (place.index) addStones(rows, place.stones);
    addOwn(rows, item, place, compared);
    addPearl(rows, item);
    if (place.spirit > 0) addSpirit(rows, item, place);
    addInfused(rows, place);
    addCrafting(rows, item);
    addPearlShare(rows, item);
    addEnhancement(rows, place);
    addWashed(rows, item, place);
    if (auto suit = getVosuitInfo(item)) {
        rows.addTitle(language(10086) + " " + suit->name);
        addSuit(rows, *suit, item.job);
    }
    if (auto suit = qilingTaoZhuan(item)) {
        rows.addTitle("启灵属性 " + suit->name);
        addSuit(rows, *suit, item.job);
    }
}

// For scripts: the spirits of the player, and of the one whom he has looked at last.
namespace {

template <bool isOther> const UsData* wearer() {
    return isOther ? session<LastViewed>().player.get() : static_cast<const UsData*>(&myself());
}
template <bool isOther> std::map<int32_t, int32_t> levels() {
    std::map<int32_t, int32_t> all;
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        all[index] = wearer<isOther>() ? spiritAt(index, *wearer<isOther>()) : 0;
    return all;
}
template <bool isOther> int32_t getMinLv() { return wearer<isOther>() ? lowestSpirit(*wearer<isOther>()) : 0; }
template <bool isOther> int32_t getItemNumByLv(int32_t level) {
    return static_cast<int32_t>(
        std::ranges::count_if(levels<isOther>(), [=](const auto& place) { return place.second >= level; }));
}

// Their windows show all that a piece gives, or what a plain list of attributes means for a class.
const Registered<EqTipsProView> ofOnePiece;
const OfferMember fills[] = {{"setData",
                              [](EqTipsProView& rows, Hooks::Item item, std::string, Hooks::Item compared) {
                                  rows.removeAllChild();
                                  if (auto* piece = dynamic_cast<const EquipVO*>(item.get()))
                                      EqTipsProView::setData(rows, *piece, placeOf(*piece),
                                                             dynamic_cast<const EquipVO*>(compared.get()));
                              },
                              "", nullptr},
                             {"seteqArr", [](EqTipsProView& rows, Value property, int32_t job) {
                                  rows.removeAllChild();
                                  rows.addProperty(property, job);
                              }}};
const OfferAs washedLines("EqTipsProView.getXiLianPartValue", getXiLianPartValue);
const OfferAs spirits[] = {
    {"ShengLingControl.shengLingData", Told{levels<false>}},
    {"ShengLingControl.getMinLv", getMinLv<false>},
    {"ShengLingControl.getItemNumByLv", getItemNumByLv<false>},
    {"ShengLingControl.otherData", Told{levels<true>}},
    {"ShengLingControl.getOtherMinLv", getMinLv<true>},
    {"ShengLingControl.getOtherItemNumByLv", getItemNumByLv<true>},
    {"ShengLingControl.otherData_id", Told{[] { return wearer<true>() ? wearer<true>()->id : 0; }}},
    {"ShengLingControl.otherEquipArr",
     Told{[] { return wearer<true>() ? wearer<true>()->eqvoarr : std::vector<std::shared_ptr<EquipVO>>(); }}},
    {"ShengLingControl.isFullyDresse",
     [](bool isOther) {
         const UsData* who = isOther ? wearer<true>() : wearer<false>();
         return who && isDressedForSpirits(*who);
     }},
};

}  // namespace
