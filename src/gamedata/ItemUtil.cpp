#include "gamedata/ItemUtil.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Spirits.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "script/Offer.h"

namespace {

// Whether an item for the class or gender `wanted` is not for `own`. 0 means all classes or genders.
bool isForOthers(int32_t wanted, int32_t own) { return wanted && wanted != own; }

// Whether the equipment on this part is common to all classes of the player.
bool isCommon(int32_t part) { return part > 100 || EqConst::isWingPart(part) || EqConst::isMaJuPart(part); }

}  // namespace

bool ItemUtil::isEqupetJop(const PropsVO& item, bool second) {
    const auto& player = session<UserData>();
    bool hasSecond = second && player.funArr.size() > 1;
    return isForOthers(item.job, hasSecond ? player.funArr[1] : player.getBaseFun()) || isEqupetSex(item);
}

bool ItemUtil::isItemJopOrSex(int32_t cid) {
    const Value& row = table("item")[cid];
    return row.isNull() || isForOthers(row.i("job"), session<UserData>().getBaseFun()) ||
           isForOthers(row.i("sex"), myself().gender);
}

bool ItemUtil::isEqupetSex(const PropsVO& item) { return isForOthers(item.sex, myself().gender); }

bool ItemUtil::canUse(int32_t cid) {
    const Value& row = table("item")[cid];
    if (row.isNull()) return false;
    int32_t level = row.i("uselvl", row.i("lvl"));
    bool isPlainLevel = level % 1000 == 0;  // 1002 means two rebirths, but 2000 is the level 2000
    return isPlainLevel ? myself().lvl >= level : hasReached(level);
}

bool ItemUtil::isOutfit(int32_t part) { return part > 100 && !Spirits::isPart(part); }

size_t ItemUtil::setOf(const PropsVO& item) {
    constexpr int32_t ofSecond = 101, ofThird = 102;
    if (item.type == ofSecond) return 1;
    return item.type == ofThird || EqConst::islunhui(item.part) ? 2 : 0;
}

bool ItemUtil::canZhuangBeiJob(const PropsVO& item, int32_t job) {
    const auto& classes = session<UserData>().funArr;
    size_t set = setOf(item);
    bool fits = set < classes.size() && classes[set] == job;
    return fits && !isEqupetSex(item) && !isForOthers(item.job, job);
}

bool ItemUtil::canAllFunZhuangBei(const PropsVO& item) {
    return any(session<UserData>().funArr, [&](int32_t job) { return canZhuangBeiJob(item, job); });
}

bool ItemUtil::canUserEq(const PropsVO& item, bool asksLevel) {
    if (dynamic_cast<const EquipVO*>(&item) && !canAllFunZhuangBei(item)) return false;
    const Value& effect = table("prop")[item.cid]["effect"];
    bool isKnown = effect["name"].view() == "skillbook" && isLearned(effect["value"][0].i());
    return !isKnown && !isEqupetSex(item) && (!asksLevel || hasReached(item.uselvl));
}

static ItemDataManager::Equip ownOutfit(int32_t part) {
    return asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::shizhuang + part));
}
bool ItemUtil::isSpare(const EquipVO& equip) {
    auto own = isOutfit(equip.part) ? ownOutfit(equip.part) : nullptr;
    return own && !equip.lastTime && equip.reglvl <= own->reglvl;
}

double ItemUtil::strengthOf(const EquipVO& piece, int32_t job) {
    if (isOutfit(piece.part)) return piece.lastTime ? 0 : 1 + piece.reglvl;
    if (Spirits::isPart(piece.part)) return piece.color;
    if (EqConst::isMajuType(piece.type)) return piece.equip_lvl;  // gear of mounts has no attributes of its own
    const Value& forged = table("dazao")[piece.cid][piece.reglvl - 1];
    return ZhanDouLi::eqZhanli(piece.property, job, 1 + forged.d("shuxing_rate") / 100);
}

// Returns the equipment that the player wears when he plays the class `job`.
static const ItemDataManager::Items& wornWith(int32_t job) {
    const auto& classes = session<UserData>().funArr;
    auto set = static_cast<size_t>(std::ranges::find(classes, job) - classes.begin());
    return session<ItemDataManager>().getEQarrByIndex(set);
}
// Returns the equipment that the player wears with the class `job` on the part of the body for which `equip` is made.
// For rings and bracelets these are two pieces. A piece is null if its place is free.
static std::vector<ItemDataManager::Equip> wornInPlaceOf(const EquipVO& equip, int32_t job) {
    if (Spirits::isPart(equip.part))
        return {asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::YuanXQ + equip.part))};
    const auto& worn = wornWith(job);
    auto at = [&](int32_t part) {
        auto place = static_cast<size_t>(part - 1);
        return place < worn.size() ? asEquip(worn[place]) : nullptr;
    };
    std::vector pieces{at(equip.part)};
    if (ItemUtil::isPair(equip.part)) pieces.push_back(at(equip.part + 1));
    return pieces;
}
// In how many places the equipment is better than what the player wears there with this class: 0 or 1, for rings and
// bracelets up to 2.
static int32_t placesFor(const EquipVO& equip, int32_t job) {
    if (ItemUtil::isOutfit(equip.part)) return !ItemUtil::isSpare(equip);
    double strength = ItemUtil::strengthOf(equip, job);
    auto isWeaker = [=](const ItemDataManager::Equip& worn) {
        return !worn || ItemUtil::strengthOf(*worn, job) < strength;
    };
    return static_cast<int32_t>(std::ranges::count_if(wornInPlaceOf(equip, job), isWeaker));
}
bool ItemUtil::isStronger(const EquipVO& equip, int32_t job) { return placesFor(equip, job) > 0; }

bool ItemUtil::canHuiShou(const EquipVO& equip) { return equip.item_copper || !equip.huishou.isNull(); }
bool ItemUtil::isRecycled(const EquipVO& equip) { return canHuiShou(equip) && equip.uselvl <= huishouMaxLvl(); }

// Lists how the player has improved an item, in words for a question: 升星 more stars, 升级 a higher level, 强化
// enhanced, 幸运 lucky, 保险 insured, 词条 infused attributes. "" if he hasn't improved it.
std::string ItemUtil::workOn(const PropsVO& item) {
    constexpr int32_t infusedStone = 25;
    if (item.type == infusedStone) return "词条";
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip) return "";
    std::vector<std::string> works;
    if (Spirits::isPart(item.part)) {  // spirits use these fields for other values
        int32_t stars = equip->reglvl, level = equip->lucky, experience = equip->regnum;
        if (stars > 1) works.push_back("升星");
        if (level > 1 || experience > 0) works.push_back("升级");
    } else {
        if (equip->reglvl > 0) works.push_back("强化");
        if (equip->lucky > 0) works.push_back("幸运");
    }
    if (equip->jianding > 0) works.push_back("保险");

    std::string words;
    for (const std::string& work : works) words += (words.empty() ? "" : "、") + work;
    return words;
}

bool ItemUtil::isCanHuiByXilian(const PropsVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    bool isWashed = equip && any(equip->chongzhu, [](const Washed& washed) { return washed.value > 0; });
    bool isAwakened = equip && equip->qlvl > 0;
    return workOn(item).empty() && !isWashed && !isAwakened;
}

int ItemUtil::turnOf(const PropsVO& item) {
    int turn = item.bind ? 0 : 1;
    if (!isCanHuiByXilian(item)) turn += 2;
    return turn;
}

bool ItemUtil::mayFall(EquipVO equip) {
    equip.jianding = 0;
    return !equip.bind && !table("equip_baohu")[equip.cid].isNull() && isCanHuiByXilian(equip);
}

int32_t ItemUtil::countOthers(const PropsVO& item, const std::function<bool(const PropsVO& other)>& holds) {
    const auto& store = session<ItemDataManager>();
    auto isCounted = [&](const auto& other) { return other && other->id != item.id && holds(*other); };
    auto countIn = [&](int32_t container) {
        return static_cast<int32_t>(std::ranges::count_if(store.getContainer(container), isCounted));
    };
    int32_t container = SequenceUtil::GetType(item.id);
    int32_t count = countIn(SequenceUtil::sBag);
    if (container != SequenceUtil::sBag) count += countIn(container);
    return count;
}

// Whether the player wears ordinary equipment with this class, that is equipment which isn't made for the second or the
// third class. He may do so with his first class, and also with a class that was his first one before.
static bool wearsOrdinary(int32_t job) {
    return any(wornWith(job),
               [](const auto& worn) { return worn && !EqConst::isBasePart(worn->part) && !ItemUtil::setOf(*worn); });
}

// The class with which the player can wear the equipment, at this or at a higher level. 0 for none.
static int32_t wearerOf(const EquipVO& equip) {
    bool isOrdinary = !ItemUtil::setOf(equip) && !ItemUtil::isEqupetSex(equip);
    for (int32_t job : session<UserData>().funArr) {
        bool isForFormerFirst = isOrdinary && equip.job == job && wearsOrdinary(job);
        if (isForFormerFirst || ItemUtil::canZhuangBeiJob(equip, job)) return job;
    }
    return 0;
}

std::shared_ptr<EquipVO> ItemUtil::replacedBy(const EquipVO& equip) {
    int32_t job = wearerOf(equip);
    auto worn = wornInPlaceOf(equip, job);
    return *std::ranges::min_element(worn, {}, [=](const auto& piece) { return piece ? strengthOf(*piece, job) : -1; });
}

// If the player has several pieces for a part, he needs the best ones: one, or two rings. A piece that he can only wear
// at a higher level doesn't make a weaker one superfluous that he can wear until then.
int32_t ItemUtil::neededBy(const EquipVO& equip) {
    int32_t job = wearerOf(equip);
    int32_t places = job ? placesFor(equip, job) : 0;
    if (!places) return 0;

    auto rank = [job](const EquipVO& piece) { return std::tuple(strengthOf(piece, job), turnOf(piece), -piece.id); };
    auto ownRank = rank(equip);
    auto isPreferred = [&](const PropsVO& item) {
        auto* other = item.part == equip.part ? dynamic_cast<const EquipVO*>(&item) : nullptr;
        if (!other) return false;
        bool canWearAsSoon = other->uselvl <= equip.uselvl || hasReached(other->uselvl);
        return canWearAsSoon && wearerOf(*other) == job && rank(*other) > ownRank;
    };
    bool isNeeded = countOthers(equip, isPreferred) < places;
    if (!isNeeded) return 0;
    return isCommon(equip.part) ? myself().faction : job;
}

bool ItemUtil::canHuiShou2(const EquipVO& equip) {
    return !isNeeded(equip) && (isCommon(equip.part) || equip.uselvl <= huishouMaxLvl());
}

Value ItemUtil::pearlShare(int32_t pearl, const std::vector<int32_t>& worn) {
    Value sum;
    for (int32_t cid : worn) MoreUtil::addPro(sum, table("item")[cid]["property"]);
    std::vector<Value> share;
    for (const Value& number : sum.items())
        share.push_back(static_cast<int64_t>(number.d() * table("baozhu")[pearl].i("rate") / 10000));
    return share;
}

int32_t ItemUtil::huishouRows() {
    constexpr int32_t firstDays = 2155393;  // a text with the day on which each row is added
    int32_t today = DateUtil::kfDayNum() + 1;
    for (size_t row = 0;; ++row) {
        std::string firstDay = languageList(firstDays, row);
        if (firstDay.empty() || today < Value(firstDay).i()) return static_cast<int32_t>(row);
    }
}
int32_t ItemUtil::huishouLvl(int32_t row) {
    constexpr int32_t levels = 215395;  // a text with the level of each row
    constexpr int32_t anyLevel = 9999;  // for rows that the text doesn't contain
    if (!row) return Value(languageList(levels, static_cast<size_t>(huishouRows()))).i();
    return Value(languageList(levels, static_cast<size_t>(row))).i(anyLevel);
}
std::string ItemUtil::huishouLabels(const std::string& first, int32_t text) {
    std::string labels = first;
    for (int32_t row = 1; row <= huishouRows(); ++row) labels += "," + languageList(text, static_cast<size_t>(row));
    return labels;
}

std::string ItemUtil::getProColorStr(int32_t quality) {
    return quality ? "png.comp.gezi60.tx_item_" + std::to_string(quality - 1) : "";
}

// Multiplies each attribute by its rate at this level. The rates are in hundredths of a percent. An attribute without a
// rate becomes 0 with `onlyGains`, and stays unchanged otherwise.
static Value changeQlPro(const Value& property, const Value& rates, int32_t level, bool onlyGains) {
    std::vector<Value> changed;
    for (int i = 0; i < static_cast<int>(property.size()); ++i) {
        double rate = level > 0 ? rates[i][level - 1].d() : 0;
        if (rate || onlyGains) changed.push_back(static_cast<int64_t>(property[i].d() * rate / 10000));
        else changed.push_back(property[i]);
    }
    return changed;
}
static const OfferAs awakening("ScriptViewUtil.changeQlPro", changeQlPro, 0, false);

Value ItemUtil::awakened(const Value& property, int32_t part, int32_t level) {
    return changeQlPro(property, table("qiling")["shuxing"][part]["property"], level, true);
}

Value ItemUtil::enhancedProperty(int32_t part, int32_t level, int32_t job) {
    std::vector<Value> enhanced;
    for (const Value& attribute : table("part_refine")["shuxing"][part]["property"].items())
        enhanced.push_back(attribute[job - 1][level - 1]);
    return enhanced;
}
