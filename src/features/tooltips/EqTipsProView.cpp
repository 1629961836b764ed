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

constexpr int firstSpecial = 13;  // attributes from this number on have a title of their own
constexpr uint32_t usualColor = 0xB8A085;
constexpr int32_t specialTitle = 10098;

std::vector<Attribute> listed(const Value& property) { return getNeedProArr(property, 0, true, false); }

// The name of an attribute in the tip of this item. A legendary weapon has its own names for the special attributes.
std::string nameOf(int attribute, const EquipVO& item) {
    constexpr int32_t artifactNames = 215528, shieldName = 215410, shieldPart = 24;
    int artifact = EqTipsProView::artifact(item.cid);
    if (attribute >= firstSpecial && artifact >= 0) return languageList(artifactNames, artifact) + ":";
    bool isShield = attribute == Strength::InnerForce && item.part == shieldPart;
    return (isShield ? language(shieldName) : attributeName(attribute)) + ":";
}

void addStones(TipRows& rows, int32_t count) {
    auto& row = rows.add<tips_baoshiUI>();
    for (int32_t i = 0; i < std::min<int32_t>(count, std::size(row.stoneImage)); ++i)
        row.stoneImage[i]->skin("png.comp.baoshi_2");
}

// Adds the attributes of the piece itself, and behind each one how much of it was gained by improvements. Special
// attributes come last, under their own title. Returns whether the piece has special attributes.
bool addAttributes(TipRows& rows, const EquipVO& item, const Value& property, const std::vector<Attribute>& gained) {
    enum Section { None, Basic, Special } section = None;
    for (const Attribute& attribute : listed(property)) {
        Section next = std::max(section, attribute.part >= firstSpecial ? Special : Basic);
        if (next != section) rows.addTitle(next == Special ? language(specialTitle) : "基础属性");
        section = next;
        ProView::Line line{nameOf(attribute.part, item), attribute.value};
        bool isImproved = any(gained, [&](const Attribute& other) { return other.part == attribute.part; });
        if (isImproved && section == Basic)
            line.otherPro =
                colored(Color::GREEN_S, Html::of("&nbsp;+(" + getProNameValue(attribute.part, gained) + ")"));
        rows.addLine(line).setColor(section == Special ? Color::RED : usualColor);
    }
    return section == Special;
}
// Adds everything that the piece itself gives: its attributes, and its luck.
void addOwn(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared) {
    bool isSpirit = Spirits::isPart(item.part);
    if (isSpirit) rows.addLine({"等级:", std::to_string(item.lucky)});  // of a spirit `lucky` is the level
    Value property = isSpirit ? Spirits::ofPieces({{item.cid, item.part, item.lucky, item.reglvl}}, myself().faction)
                              : getproperArrByFac(item.property);
    // The part of the attributes that the player has gained at the forge and by awakening the piece.
    Value gained = MoreUtil::times(property, DaZaoDatas::getDaZaoNum(item.cid, item.reglvl));
    if (place.awakened > 0) MoreUtil::addPro(gained, ItemUtil::awakened(property, item.part, place.awakened));
    bool hasSpecial = addAttributes(rows, item, property, listed(gained));

    // Adds a line to the special attributes.
    auto addSpecial = [&](const ProView::Line& line) {
        if (!hasSpecial) rows.addTitle(language(specialTitle));
        hasSpecial = true;
        rows.addLine(line).setColor(Color::RED);
    };
    // The effect of this legendary weapon never fails, so the tip shows it with 100 %. The effect only has a name if
    // the weapon is among those that players can rent, see nameOf(). Otherwise the line is left out.
    constexpr int32_t weaponThatNeverFails = 103503003;
    bool isInRentalList = EqTipsProView::artifact(item.cid) >= 0;
    if (item.cid == weaponThatNeverFails && isInRentalList) addSpecial({nameOf(firstSpecial, item), "100%"});
    bool hasLuck = item.lucky && !isSpirit;
    if (!hasLuck) return;
    bool isBetter = compared && compared->lucky < item.lucky;
    addSpecial({nameOf(Strength::Luck, item), std::to_string(item.lucky), {}, isBetter});
}

// Each part of the body has a holy spirit (圣灵) with a level, except the part with the medal. Returns the lowest of
// these levels. It decides which bonus the player gets for all holy spirits together.
int32_t lowestSpirit(const UsData& wearer) {
    int32_t lowest = INT32_MAX;
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        if (index != ShengLingControl::without) lowest = std::min(lowest, spiritAt(index, wearer));
    return lowest;
}
// Whether the player wears equipment on all parts that have a holy spirit. Otherwise he doesn't get the bonus for all
// holy spirits together.
bool isDressedForSpirits(const UsData& wearer) {
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        if (index != ShengLingControl::without && !wearer.wornAt(index)) return false;
    return true;
}
// Adds the bonus that the player gets for the lowest level of his holy spirits. If this level brings no bonus, the
// bonus of the first level that has one is shown in grey.
void addSpiritSet(TipRows& rows, const WornPlace& place) {
    int32_t lowest = lowestSpirit(*place.wearer), level = std::max(lowest, 1);
    bool isReached = lowest >= 1;
    rows.addTitle("圣灵套装");
    rows.addText("全身圣灵到达圣灵: " + std::to_string(level)).color(isReached ? Color::WHITE : Color::GRAY);
    bool hasBonus = ShengLingControl::rowOf(level)["skill_id"].size() > 0;
    bool isActive = hasBonus && isDressedForSpirits(*place.wearer);
    int32_t firstWithBonus = ShengLingControl::rowOf(1)["taozhuang_lvl"][0].i();
    const Value& row = ShengLingControl::rowOf(hasBonus ? level : firstWithBonus);
    const Value &skills = row["skill_id"], &levels = row["skill_lvl"];
    for (size_t i = 0; i < skills.size(); ++i)
        rows.addText(skillText(skills.items()[i].i(), levels.items()[i].i()))
            .color(isActive ? Color::WHITE : Color::GRAY);
}

// Adds the attributes that the holy spirit (圣灵) of the part gives: a share of the item's own ones.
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

// A pearl (宝珠) gives a percentage of the attributes of all other equipment. Returns the percentage; 0 for other
// items.
int32_t pearlRate(const EquipVO& item) {
    constexpr int32_t pearl = 53;
    return item.part == pearl ? table("baozhu")[item.cid].i("rate") : 0;
}
void addPearl(TipRows& rows, const EquipVO& item) {
    constexpr int32_t bonusOfEquipment = 215467;
    int32_t rate = pearlRate(item);
    if (rate) rows.addLine({language(bonusOfEquipment) + ":", shortPercent(rate)});
}
// Adds the attributes that the pearl gives with the player's present equipment.
void addPearlShare(TipRows& rows, const EquipVO& item) {
    constexpr int32_t medal = 10, lastPart = 11;
    if (!pearlRate(item)) return;
    std::vector<int32_t> worn;
    for (const auto& piece : session<ItemDataManager>().getEQarrByIndex(0))
        if (piece && piece->part <= lastPart && piece->part != medal) worn.push_back(piece->cid);
    rows.addTitle("实际属性");
    rows.addProperty(ItemUtil::pearlShare(item.cid, worn), item.job);
}

// Lists what the piece gains at each level to which the forge can improve it. Levels that it hasn't reached are grey.
void addCrafting(TipRows& rows, const EquipVO& item) {
    constexpr int32_t forgeLevel = 215479, baseBonus = 215480;
    int32_t level = 0;
    for (const Value& row : DaZaoDatas::levelsOf(item).items()) {
        ++level;
        if (level == 1) rows.addTitle("打造属性");
        bool isReached = level <= item.reglvl;
        rows.addLine({language(forgeLevel, level), language(baseBonus, row.i("shuxing_rate"))}, isReached);
    }
}

void addEnhancement(TipRows& rows, const WornPlace& place) {
    if (place.reglvl <= 0) return;
    rows.addTitle("强化 +" + std::to_string(place.reglvl));
    rows.addProperty(ItemUtil::enhancedProperty(place.index, place.reglvl, place.wearer->faction), 0);
}

// The additional attributes as lines of text. Some equipment gives the player only a part of their values: `rate` is
// this part in per cent. Attributes that are percentages themselves, or that are unique, always have their whole value.
std::vector<ProView::Line> linesOf(const std::vector<Washed>& attributes, int32_t rate) {
    std::vector<ProView::Line> lines;
    for (const Washed& washed : attributes) {
        bool isWhole = XiLianMange::BaiFenBi(washed.part) || XiLianMange::WeiYiArr(washed.part);
        int32_t value = isWhole ? washed.value : washed.value * rate / 100;
        lines.push_back({XiLianMange::nameOf(washed.part) + ":", XiLianMange::valueOf(washed.part, value)});
    }
    return lines;
}
void addWashed(TipRows& rows, const EquipVO& item, const WornPlace& place) {
    constexpr int32_t additionalAttributes = 215268;
    int32_t rate = table("item")[item.cid].i("xilian_rate");
    if (rate <= 0 || place.washed.empty() || place.washed[0].value <= 0) return;
    rows.addTitle(language(additionalAttributes));
    for (const ProView::Line& line : linesOf(place.washed, rate)) rows.addLine(line);
}

}  // namespace

// Searches the rows of the activity in which players rent legendary weapons. Some of its rows are no weapons: only
// those of weapons have a description with at least three entries.
int EqTipsProView::artifact(int32_t cid) {
    int index = 0;
    for (const Value& row : table("other_activity")[XinHuoDongGanS::shenqiZuLing2Id].items()) {
        bool isWeapon = std::ranges::count(row["special_condition_desc"].view(), ',') >= 2;
        if (!isWeapon) continue;
        if (row.i("get_condition1") == cid) return index;
        ++index;
    }
    return -1;
}

// Calls a function for each section of the text, from top to bottom. Each of them adds its own title, or nothing if the
// section doesn't apply to the item.
void EqTipsProView::setData(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared) {
    constexpr int32_t setTitle = 10086;
    if (place.index) addStones(rows, place.stones);  // the gems in the part of the body on which the piece is worn
    addOwn(rows, item, place, compared);
    addPearl(rows, item);
    if (place.spirit > 0) addSpirit(rows, item, place);
    addInfused(rows, place);
    addCrafting(rows, item);
    addPearlShare(rows, item);
    addEnhancement(rows, place);
    addWashed(rows, item, place);
    // The set of equipment to which the piece belongs, and the set of awakened pieces (启灵).
    if (auto suit = suitOfItem(item)) {
        rows.addTitle(language(setTitle) + " " + suit->name);
        addSuit(rows, *suit, item.job);
    }
    if (auto suit = awakenedSuit(item)) {
        rows.addTitle("启灵属性 " + suit->name);
        addSuit(rows, *suit, item.job);
    }
}

// For scripts: the holy spirits of the player, and of the other player whom he has viewed last.
namespace {

template <bool isOther> const UsData* wearer() {
    return isOther ? session<LastViewed>().player.get() : static_cast<const UsData*>(&myself());
}
template <bool isOther> std::map<int32_t, int32_t> levels() {
    std::map<int32_t, int32_t> levels;
    for (int32_t index = 1; index <= ShengLingControl::places; ++index)
        levels[index] = wearer<isOther>() ? spiritAt(index, *wearer<isOther>()) : 0;
    return levels;
}
template <bool isOther> int32_t getMinLv() { return wearer<isOther>() ? lowestSpirit(*wearer<isOther>()) : 0; }
template <bool isOther> int32_t getItemNumByLv(int32_t level) {
    return static_cast<int32_t>(
        std::ranges::count_if(levels<isOther>(), [=](const auto& place) { return place.second >= level; }));
}

// Scripts create an EqTipsProView for the attributes of a piece of equipment, or for a plain list of attributes.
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
const OfferAs washedLines("EqTipsProView.getXiLianPartValue", linesOf);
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
         const UsData* player = isOther ? wearer<true>() : wearer<false>();
         return player && isDressedForSpirits(*player);
     }},
};

}  // namespace
