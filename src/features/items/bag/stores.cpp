// What scripts read of the player's containers, and ask about single things, under the names of the game's own rules.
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
using AnyItem = std::shared_ptr<const PropsVO>;  // also what somebody else has, or only the catalogue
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

// What he wears there, with the class that it is for.
Equip ByPartMySelfEquipvo(int32_t part, int32_t job) {
    Equip found;
    for (size_t set = 0; set < session<UserData>().funArr.size(); ++set)
        for (const auto& item : session<ItemDataManager>().getEQarrByIndex(set))
            if (auto equip = asEquip(item); equip && equip->part == part && equip->job == job) found = equip;
    return found;
}
bool zhenbaoEQ() {
    return any(session<ItemDataManager>().EQarr(),
               [](const auto& item) { return item && item->part >= 19 && item->part <= 23; });
}
const OfferAs worn[] = {
    {"ItemDataManager.getByPartEquip", wornAt},
    {"ItemDataManager.addToOtherBody",  // also what lies nowhere, or nothing any more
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
    double cool;  // the server's millisecond when it ends
};
std::optional<Cooling> getCDskill(int32_t id) {
    double second = session<SkillStore>().getCDskill(id);
    if (!second) return {};
    return Cooling{id, second * 1000};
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
    {"ItemDataManager.getHotKeyIndex",
     [](int32_t old, int32_t id) {
         auto& skills = session<SkillStore>();
         if (auto place = indexOf(skills.getHotKey(), old, std::identity()); place >= 0)
             skills.setCurrFunHotKey(place + 1, id);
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
         std::vector<Cooling> all;
         for (const auto& skill : session<SkillStore>().getSkill())
             if (auto cooling = getCDskill(skill->id)) all.push_back(*cooling);
         return all;
     }}},
};

// False only for what would bring no level any more.
bool isZhisheng(const AnyItem& item) {
    return !item || table("prop")[item->cid]["effect"]["name"].view() != "up_level" || ItemUses::isOfUse(*item);
}
// False only for one that he would be offered for nothing.
bool isZhiShenTishi(const AnyItem& item) {
    constexpr int32_t pill = 4;
    bool isOffered = item && (item->type == ItemUses::ZhiShen || item->type == pill) &&
                     item->exp_qiu >= item->item_copper && hasReached(item->uselvl) &&
                     !session<ItemUses>().isUsedUp(*item);
    return !isOffered || isZhisheng(item);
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
    {"ItemDataManager.getCangItem",
     [] {
         const auto& bag = session<ItemDataManager>().itemarr();
         auto map =
             std::ranges::find_if(bag, [](const auto& item) { return item && ItemUses::treasureGrade(item->cid); });
         return map == bag.end() ? nullptr : *map;
     }},
    {"ItemDataManager.getYaoID",
     [](std::string effect) -> Value { return Merchant::wareOf(Merchant::getYaoID(effect)); }},
};

// Whether something waits there, see RedDot.
const OfferAs dots[] = {
    {"ItemDataManager.canUseNum", Told{[] { return int{RedDot::isOn("beibao", 0)}; }}},
    {"ItemDataManager.huishouTishi", Told{[] { return RedDot::isOn("beibao", 2); }}},
    {"ItemDataManager.isShowRefineTishi", [] { return RedDot::isOn("zb_zhuzao", 0); }},
    {"ItemDataManager.userEquipRefineTishi", [] { return RedDot::isOn("zb_zhuzao", 0); }},
    {"ItemDataManager.isLianJinGan", [] { return RedDot::isOn("zb_zhuzao", 1); }},
    {"ItemDataManager.isShowBeastSoulPrompt", [] { return RedDot::isOn("zb_zhuzao", 1); }},
    {"ItemDataManager.isShowHunshiTishi", [] { return RedDot::isOn("zb_zhuzao", 2); }},
};

// The parts of the divine outfit by its tabs, and the goals that wake the five stars.
const std::vector<int32_t> ShiZhuangPart{0, 30, 29, 20, 28, 22, 25, 21, 26, 27, 23},
    shenArr{10011, 10012, 10016, 10017, 10020};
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
