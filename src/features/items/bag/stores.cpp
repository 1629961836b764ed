// Gives scripts access to the player's items and skills, and to the rules for items.
#include "base/lists.h"
#include "combat/Merchant.h"
#include "combat/SkillStore.h"
#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/Spirits.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/events.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

using Equip = ItemDataManager::Equip;
using AnyItem = std::shared_ptr<const PropsVO>;  // not only the player's own items
using AnyEquip = std::shared_ptr<const EquipVO>;

template <int32_t container> ItemDataManager::Items lyingIn() {
    return session<ItemDataManager>().getContainer(container);
}
const OfferAs containers[] = {
    {"ItemDataManager.itemarr", Told{lyingIn<SequenceUtil::sBag>}},
    {"ItemDataManager.linShiBagItemArr", Told{lyingIn<SequenceUtil::sLinShiBag>}},
    {"ItemDataManager.NYEQarr", Told{lyingIn<SequenceUtil::nyBody>}},
    {"ItemDataManager.shiZhuang", Told{lyingIn<SequenceUtil::shizhuang>}},
    {"ItemDataManager.yuanBagArr", Told{lyingIn<SequenceUtil::YuanBag>}},
    {"ItemDataManager.EQarr", Told{[] { return session<ItemDataManager>().EQarr(); }}},
    {"ItemDataManager._eqfunArr", Told{[] {
         std::vector<ItemDataManager::Items> sets;
         for (size_t set = 0; set < std::size(SequenceUtil::funSeqArr); ++set)
             sets.push_back(session<ItemDataManager>().getEQarrByIndex(set));
         return sets;
     }}},
    {"ItemDataManager.bagMaxLen", Told{[] { return session<ItemDataManager>().bagMaxLen(); }}},
    {"ItemDataManager.cangkulen", Told{[] { return std::max<size_t>(lyingIn<SequenceUtil::sCangKu>().size(), 100); }}},
    {"ItemDataManager.userNumArr", Told{[] { return *session<ItemUses>().userNumArr; }}},
};
const Offer<&ItemDataManager::getVobyseq, &ItemDataManager::getByserProvse, &ItemDataManager::getEQarrByIndex,
            &ItemDataManager::userItemNum, &ItemDataManager::isBagfallAndMessage, &ItemDataManager::addEquByCid,
            &ItemUses::jinZhuanId, &MoreUtil::getAwardNums>
    storeForScripts("ItemDataManager");

// The equipment that the player wears on this part and that is made for the class `job`. With another class he may wear
// other equipment there. Null if there is none.
Equip ByPartMySelfEquipvo(int32_t part, int32_t job) {
    Equip found;
    for (size_t set = 0; set < session<UserData>().funArr.size(); ++set)
        for (const auto& item : session<ItemDataManager>().getEQarrByIndex(set)) {
            auto equip = asEquip(item);
            if (equip && equip->part == part && equip->job == job) found = equip;
        }
    return found;
}
// Whether the player wears a treasure (珍宝).
bool zhenbaoEQ() {
    auto isTreasure = [](int32_t part) { return part >= 19 && part <= 23; };
    return any(session<ItemDataManager>().EQarr(), [=](const auto& item) { return item && isTreasure(item->part); });
}
const OfferAs worn[] = {
    {"ItemDataManager.getByPartEquip", wornAt},
    {"ItemDataManager.addToOtherBody",  // a copy is worn, because `equip` may belong to somebody else
     [](int32_t part, AnyEquip equip) {
         session<ItemDataManager>().addToOtherBody(part, equip ? std::make_shared<EquipVO>(*equip) : nullptr);
     }},
    {"ItemDataManager.BySerGetEquip",
     [](int32_t seq) { return asEquip(session<ItemDataManager>().getByserProvse(seq)); }},
    {"ItemDataManager.ByPartMySelfEquipvo", ByPartMySelfEquipvo},
    {"ItemDataManager.zhenbaoEQ", zhenbaoEQ},
    {"ItemDataManager.changeChibang", &ItemDataManager::addEquByCid},
    {"ItemDataManager.changeMedal", &ItemDataManager::addEquByCid},
    {"ItemDataManager.canZhuangBeiJob",
     [](AnyItem item, int32_t job) { return item && ItemUtil::canZhuangBeiJob(*item, job); }},
    {"ItemDataManager.canAllFunZhuangBei", [](AnyItem item) { return item && ItemUtil::canAllFunZhuangBei(*item); }},
    {"ItemDataManager.cheakZhanli",
     [](AnyEquip worn, AnyEquip other) {
         return !worn || ZhanDouLi::getEqVoValue(other.get()) > ZhanDouLi::getEqVoValue(worn.get());
     }},
    {"ItemDataManager.isYSOrOther", [](AnyEquip equip) { return equip && Spirits::isPart(equip->part); }},
    {"ItemDataManager.istishiMaJu",
     [](int32_t cid) {
         EquipVO gear(cid);
         return EqConst::isMajuType(gear.type) && Hooks::isBetter(gear) == Better::Now;
     }},
};

const OfferAs setsHotkey(
    "ItemDataManager.setHotkey",
    [](int32_t index, int32_t id, bool sendEvent) { session<SkillStore>().setHotkey(index, id, sendEvent); }, true);
const Offer<&SkillStore::getHotKeyByIndex, &SkillStore::getProHotKeyIndex, &SkillStore::setCurrFunHotKey,
            &SkillStore::getHotKey, &SkillStore::AddSkillHotkey, &SkillStore::getSkillvo, &SkillStore::getSkillVoByAll,
            &SkillStore::changeskill>
    bar("ItemDataManager");
struct Cooling {
    int32_t cid;
    double cool;  // when the cooldown ends, in milliseconds of the server's time
};
// The cooldown of a skill; empty if the skill can be used.
std::optional<Cooling> getCDskill(int32_t id) {
    double endSecond = session<SkillStore>().getCDskill(id);
    if (!endSecond) return {};
    return Cooling{id, endSecond * 1000};
}
const OfferAs learned[] = {
    {"ItemDataManager.shortItemIndexarr", Told{[] {
         std::vector<int32_t> ids;
         for (int32_t slot = 0; slot <= SkillStore::HotKeyPro2; ++slot)
             ids.push_back(session<SkillStore>().getHotKeyByIndex(slot));
         return ids;
     }}},
    {"ItemDataManager.Skill", Told{[] { return session<SkillStore>().getSkill(); }}},
    {"ItemDataManager._skillArr", Told{[] {
         std::vector<SkillStore::Skills> byClass(1);  // classes count from 1
         for (int32_t faction : {1, 2, 3}) byClass.push_back(session<SkillStore>().getSkill(faction));
         return byClass;
     }}},
    {"ItemDataManager.getHotKeyIndex",  // replaces a skill or item on its hotkey
     [](int32_t oldId, int32_t newId) {
         auto& skills = session<SkillStore>();
         auto index = indexOf(skills.getHotKey(), oldId, std::identity());
         if (index >= 0) skills.setCurrFunHotKey(index + 1, newId);
     }},
    {"ItemDataManager.addZhenBao",
     [](int32_t id, int32_t level, int32_t exp) {
         for (int32_t faction : {1, 2, 3})
             for (const auto& skill : session<SkillStore>().getSkill(faction))
                 if (skill->id == id) {
                     skill->lvl = level;
                     skill->exp = exp;
                 }
     }},
    {"ItemDataManager.getCDskill", getCDskill},
    {"GlobalVar.jinengCd", Told{[] {
         std::vector<Cooling> cooldowns;
         for (const auto& skill : session<SkillStore>().getSkill())
             if (auto cooling = getCDskill(skill->id)) cooldowns.push_back(*cooling);
         return cooldowns;
     }}},
};

// Returns false only for an item that raises the player's level, when it can't raise the level any more.
bool isZhisheng(const AnyItem& item) {
    return !item || table("prop")[item->cid]["effect"]["name"].view() != "up_level" || ItemUses::isOfUse(*item);
}
// Whether the player may be reminded of an item. False only for a full bottle or pill that he could use today, but that
// wouldn't raise his level.
bool isZhiShenTishi(const AnyItem& item) {
    constexpr int32_t pill = 4;
    if (!item) return true;
    bool raisesLevel = item->type == ItemUses::ZhiShen || item->type == pill;
    bool isFull = item->exp_qiu >= item->item_copper;
    bool isUsable = hasReached(item->uselvl) && !session<ItemUses>().isUsedUp(*item);
    if (!raisesLevel || !isFull || !isUsable) return true;
    return isZhisheng(item);
}
int32_t mostToday(int32_t bottle) { return ItemUses::mostToday(PropsVO(bottle)); }
const OfferAs uses[] = {
    {"ItemDataManager.useProByid",
     [](OwnSlot slot) { SendEvent(Events::s_useitem, slot, 1, 0, std::nullopt, std::nullopt); }},
    {"ItemDataManager.isTishiUseItem", [](AnyItem item) { return item && Hooks::isTishiUseItem(*item); }},
    {"ItemDataManager.isZhisheng", isZhisheng},
    {"ItemDataManager.isZhiShenTishi", isZhiShenTishi},
    {"ItemDataManager.getChaojiByCid", mostToday},
    {"ChaoJi.ZhiMaxNum", mostToday},
    {"ItemDataManager.isCanHuiByXilian", [](AnyItem item) { return !item || ItemUtil::isCanHuiByXilian(*item); }},
    {"ItemDataManager.isCanbao", &ItemUses::treasureGrade},
    {"ItemDataManager.getCangItem",  // the first treasure map in the bag
     [] {
         const auto& bag = session<ItemDataManager>().itemarr();
         auto map =
             std::ranges::find_if(bag, [](const auto& item) { return item && ItemUses::treasureGrade(item->cid); });
         return map == bag.end() ? nullptr : *map;
     }},
    {"ItemDataManager.getYaoID",
     [](std::string effect) -> Value { return Merchant::wareOf(Merchant::getYaoID(effect)); }},
};

// Whether the bag (beibao) or the forge (zb_zhuzao) has a red dot on a tab, see RedDot.
const OfferAs dots[] = {
    {"ItemDataManager.canUseNum", Told{[] { return int{RedDot::isOn("beibao", 0)}; }}},
    {"ItemDataManager.huishouTishi", Told{[] { return RedDot::isOn("beibao", 2); }}},
    {"ItemDataManager.isShowRefineTishi", [] { return RedDot::isOn("zb_zhuzao", 0); }},
    {"ItemDataManager.userEquipRefineTishi", [] { return RedDot::isOn("zb_zhuzao", 0); }},
    {"ItemDataManager.isLianJinGan", [] { return RedDot::isOn("zb_zhuzao", 1); }},
    {"ItemDataManager.isShowBeastSoulPrompt", [] { return RedDot::isOn("zb_zhuzao", 1); }},
    {"ItemDataManager.isShowHunshiTishi", [] { return RedDot::isOn("zb_zhuzao", 2); }},
};

// The part of the divine outfit that each tab shows.
const std::vector<int32_t> ShiZhuangPart{0, 30, 29, 20, 28, 22, 25, 21, 26, 27, 23};
// The goals that the player reaches to unlock the five stars of the outfit.
const std::vector<int32_t> shenArr{10011, 10012, 10016, 10017, 10020};
const OfferAs others[] = {
    {"ItemDataManager.ShiZhuangPart", Told{[] { return ShiZhuangPart; }}},
    {"ItemDataManager.getShenPart",
     [](int32_t tab) { return ShiZhuangPart[std::clamp<size_t>(tab, 0, ShiZhuangPart.size() - 1)]; }},
    {"ItemDataManager.shenArr", Told{[] { return shenArr; }}},
    {"ItemDataManager.getTouBao", [](int32_t cid) { return table("equip_baohu")[cid]; }},
    {"ItemDataManager.canWaShi", [](int32_t monster) { return table("robot")[monster].i("isdead") != 0; }},
    {"ItemDataManager.getJihuoLvl",
     [](size_t star) -> Value { return star < shenArr.size() ? table("goal")[shenArr[star]] : Value(); }},
    {"ItemDataManager.baiwan", &MoneyUtil::getMoneyShowStr, 1000000},
    {"ItemDataManager.setAwaditem",
     [](Value items, Value counts, BaseBoxpanel* grid, bool isSuited) {
         if (grid) setAwaditem(*grid, items, counts, isSuited);
     },
     true},
};

}  // namespace
