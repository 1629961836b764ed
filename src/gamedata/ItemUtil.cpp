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

bool isForOthers(int32_t wanted, int32_t own) { return wanted && wanted != own; }

// All classes wear the same.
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
    int32_t level = row.i("uselvl", row.i("lvl"));
    bool isPlain = level % 1000 == 0;  // no rebirth, however high
    return !row.isNull() && (isPlain ? myself().lvl >= level : hasReached(level));
}

bool ItemUtil::isOutfit(int32_t part) { return part > 100 && !Spirits::isPart(part); }

size_t ItemUtil::setOf(const PropsVO& item) {
    constexpr int32_t ofSecond = 101, ofThird = 102;
    return item.type == ofSecond ? 1 : item.type == ofThird || EqConst::islunhui(item.part) ? 2 : 0;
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

static const ItemDataManager::Items& wornWith(int32_t job) {
    const auto& classes = session<UserData>().funArr;
    auto set = static_cast<size_t>(std::ranges::find(classes, job) - classes.begin());
    return session<ItemDataManager>().getEQarrByIndex(set);
}
// What that class wears where the piece belongs, and null for each free place.
static std::vector<ItemDataManager::Equip> wornInPlaceOf(const EquipVO& equip, int32_t job) {
    if (Spirits::isPart(equip.part))
        return {asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::YuanXQ + equip.part))};
    const auto& worn = wornWith(job);
    auto at = [&](int32_t part) {
        auto place = static_cast<size_t>(part - 1);
        return place < worn.size() ? asEquip(worn[place]) : nullptr;
    };
    std::vector all{at(equip.part)};
    if (ItemUtil::isPair(equip.part)) all.push_back(at(equip.part + 1));
    return all;
}
// In how many places it is stronger than what he wears there with that class.
static int32_t placesFor(const EquipVO& equip, int32_t job) {
    if (ItemUtil::isOutfit(equip.part)) return !ItemUtil::isSpare(equip);
    double own = ItemUtil::strengthOf(equip, job);
    return static_cast<int32_t>(std::ranges::count_if(
        wornInPlaceOf(equip, job), [=](const auto& worn) { return !worn || own > ItemUtil::strengthOf(*worn, job); }));
}
bool ItemUtil::isStronger(const EquipVO& equip, int32_t job) { return placesFor(equip, job) > 0; }

bool ItemUtil::canHuiShou(const EquipVO& equip) { return equip.item_copper || !equip.huishou.isNull(); }
bool ItemUtil::isRecycled(const EquipVO& equip) { return canHuiShou(equip) && equip.uselvl <= huishouMaxLvl(); }

std::string ItemUtil::workOn(const PropsVO& item) {
    constexpr int32_t infusedStone = 25;
    if (item.type == infusedStone) return "词条";
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip) return "";
    bool isSpirit = Spirits::isPart(item.part);  // which begin with a level and a star
    const std::pair<bool, const char*> works[] = {
        {equip->reglvl > isSpirit, isSpirit ? "升星" : "强化"},
        {equip->lucky > isSpirit || (isSpirit && equip->regnum > 0), isSpirit ? "升级" : "幸运"},
        {equip->jianding > 0, "保险"}};
    std::string all;
    for (auto [isThere, name] : works)
        if (isThere) all += (all.empty() ? "" : "、") + std::string(name);
    return all;
}

bool ItemUtil::isCanHuiByXilian(const PropsVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    bool isWashed = equip && any(equip->chongzhu, [](const Washed& washed) { return washed.value > 0; });
    return workOn(item).empty() && !isWashed && !(equip && equip->qlvl > 0);
}

int ItemUtil::turnOf(const PropsVO& item) { return !item.bind + 2 * !isCanHuiByXilian(item); }

bool ItemUtil::mayFall(EquipVO equip) {
    equip.jianding = 0;
    return !equip.bind && !table("equip_baohu")[equip.cid].isNull() && isCanHuiByXilian(equip);
}

int32_t ItemUtil::countOthers(const PropsVO& item, const std::function<bool(const PropsVO& other)>& holds) {
    const auto& store = session<ItemDataManager>();
    int32_t own = SequenceUtil::GetType(item.id);
    auto countIn = [&](int32_t container) {
        const auto& items = store.getContainer(container);
        return std::ranges::count_if(items,
                                     [&](const auto& other) { return other && other->id != item.id && holds(*other); });
    };
    auto count = countIn(SequenceUtil::sBag) + (own == SequenceUtil::sBag ? 0 : countIn(own));
    return static_cast<int32_t>(count);
}

// The class that would wear it. One that was his first may go on wearing ordinary equipment, and is known by what it
// has on.
static int32_t wearerOf(const EquipVO& equip) {
    auto wearsOrdinary = [](int32_t job) {
        return any(wornWith(job), [](const auto& worn) {
            return worn && !EqConst::isBasePart(worn->part) && !ItemUtil::setOf(*worn);
        });
    };
    for (int32_t job : session<UserData>().funArr) {
        bool isItsOwn =
            equip.job == job && !ItemUtil::setOf(equip) && !ItemUtil::isEqupetSex(equip) && wearsOrdinary(job);
        if (isItsOwn || ItemUtil::canZhuangBeiJob(equip, job)) return job;
    }
    return 0;
}

std::shared_ptr<EquipVO> ItemUtil::replacedBy(const EquipVO& equip) {
    int32_t job = wearerOf(equip);
    auto worn = wornInPlaceOf(equip, job);
    return *std::ranges::min_element(worn, {}, [=](const auto& piece) { return piece ? strengthOf(*piece, job) : -1; });
}

// Of several he needs the best ones, as many as he has places for. What he may wear only later stands in for none that
// he can wear until then.
int32_t ItemUtil::neededBy(const EquipVO& equip) {
    int32_t job = wearerOf(equip), places = job ? placesFor(equip, job) : 0;
    if (!places) return 0;
    auto order = [job](const EquipVO& piece) { return std::tuple(strengthOf(piece, job), turnOf(piece), -piece.id); };
    auto own = order(equip);
    places -= countOthers(equip, [&](const PropsVO& item) {
        auto* other = item.part == equip.part ? dynamic_cast<const EquipVO*>(&item) : nullptr;
        return other && (other->uselvl <= equip.uselvl || hasReached(other->uselvl)) && wearerOf(*other) == job &&
               order(*other) > own;
    });
    return places <= 0 ? 0 : isCommon(equip.part) ? myself().faction : job;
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
    int32_t today = DateUtil::kfDayNum() + 1;
    size_t row = 0;
    while (!languageList(2155393, row).empty() && today >= Value(languageList(2155393, row)).i()) ++row;
    return static_cast<int32_t>(row);
}
int32_t ItemUtil::huishouLvl(int32_t row) {
    constexpr int32_t all = 9999;  // after the last row
    return Value(languageList(215395, static_cast<size_t>(row ? row : huishouRows()))).i(row ? all : 0);
}
std::string ItemUtil::huishouLabels(const std::string& first, int32_t text) {
    std::string labels = first;
    for (int32_t row = 1; row <= huishouRows(); ++row) labels += "," + languageList(text, static_cast<size_t>(row));
    return labels;
}

std::string ItemUtil::getProColorStr(int32_t quality) {
    return quality ? "png.comp.gezi60.tx_item_" + std::to_string(quality - 1) : "";
}

// What attributes become at a level, or only what they gain.
static Value changeQlPro(const Value& property, const Value& rates, int32_t level, bool onlyGains) {
    std::vector<Value> all;
    for (int i = 0; i < static_cast<int>(property.size()); ++i) {
        double rate = level > 0 ? rates[i][level - 1].d() : 0;
        if (rate || onlyGains) all.push_back(static_cast<int64_t>(property[i].d() * rate / 10000));
        else all.push_back(property[i]);
    }
    return all;
}
static const OfferAs awakening("ScriptViewUtil.changeQlPro", changeQlPro, 0, false);

Value ItemUtil::awakened(const Value& property, int32_t part, int32_t level) {
    return changeQlPro(property, table("qiling")["shuxing"][part]["property"], level, true);
}

Value ItemUtil::enhancedProperty(int32_t part, int32_t level, int32_t job) {
    std::vector<Value> all;
    for (const Value& attribute : table("part_refine")["shuxing"][part]["property"].items())
        all.push_back(attribute[job - 1][level - 1]);
    return all;
}
