// Functions that only scripts call. They ask about the items of the player and of his hero, and change them.
#include "base/lists.h"
#include "base/maps.h"
#include "combat/Merchant.h"
#include "features/character/outfits/events.h"
#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/isFor.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

namespace {

using Item = ItemDataManager::Item;
using Items = ItemDataManager::Items;
using Equip = std::shared_ptr<EquipVO>;
using AnyItem = std::shared_ptr<const PropsVO>;
using AnyEquip = std::shared_ptr<const EquipVO>;

constexpr int32_t lastPart = 11;  // the last part of the usual equipment, which also a hero wears
constexpr int32_t medal = 10;

// Returns the items in the bag for which `fits` returns true.
template <class F> Items itemsInBag(F fits) {
    Items items;
    for (const Item& item : session<ItemDataManager>().itemarr())
        if (item && fits(*item)) items.push_back(item);
    return items;
}
Item firstOf(const Items& items) { return items.empty() ? nullptr : items.front(); }
int64_t countOf(const Items& items) {
    int64_t count = 0;
    for (const Item& item : items) count += item->counts;
    return count;
}

// The skill that a book teaches; 0 if the item isn't a skill book.
int32_t getSkill_JN(int32_t cid) {
    const Value& effect = table("prop")[cid]["effect"];
    int32_t skill = effect["name"].view() == "skillbook" ? effect["value"][0].i() : 0;
    return ItemConst::isType(skill, ItemConst::SKILL) ? skill : 0;
}
// Whether it is a skill book that can be read at any level.
bool isPlainBook(const PropsVO& item) { return getSkill_JN(item.cid) && item.uselvl <= 1; }
// All skill books in the bag.
Items getSkill_Arr() {
    return itemsInBag([](const PropsVO& item) { return getSkill_JN(item.cid) != 0; });
}
// A book in the bag that teaches this skill; null if there is none.
Item getSkill_num(int32_t skill) {
    return firstOf(itemsInBag([=](const PropsVO& item) { return skill && getSkill_JN(item.cid) == skill; }));
}
// A gem in the bag for this part of the equipment and with this level; null if there is none.
Item getItemBaoshiGem(int32_t part, int32_t level) {
    return firstOf(itemsInBag([=](const PropsVO& item) {
        auto* gem = dynamic_cast<const GemVO*>(&item);
        return gem && gem->equip_lvl == level && gem->part == part;
    }));
}
// Whether the bag contains at least `count` pieces of equipment that have a tier and are for players of this level.
bool haveJie(int32_t level, int32_t count) {
    Items fitting = itemsInBag([=](const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        return equip && equip->jielvl && equip->uselvl == level;
    });
    return std::ssize(fitting) >= std::max(count, 1);
}
// The equipment in the bag that a page of the forge can improve. Pages 0 and 1 enhance it, pages 2 and 3 put spirits
// into it.
Items bagEquip1(int32_t page) {
    return itemsInBag([=](const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        if (!equip || page > 3) return false;
        int32_t highestLevel = page <= 1 ? equip->regmaxnum : equip->maxzhul;
        return highestLevel > 0;
    });
}
// The usable items in the bag. They are new objects with the properties from the item table, and a count of 1.
Items bagItem() {
    Items copies;
    for (const Item& item :
         itemsInBag([](const PropsVO& item) { return ItemConst::isType(item.cid, ItemConst::PROPS); }))
        copies.push_back(std::make_shared<PropsVO>(item->cid, item->id));
    return copies;
}

// The player's first hero; null if he has none.
const PetData* firstHero() {
    auto found = std::ranges::find_if(myself().heroId, [](const auto& hero) { return hero != nullptr; });
    return found == myself().heroId.end() ? nullptr : found->get();
}
// The equipment that the player or his hero wears on a part; null for none.
Equip wornBy(bool isHero, int32_t part) {
    if (!isHero) return wornAt(part);
    return asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::nyBody + part));
}
bool isTreasure(int32_t part) { return part >= 19 && part <= 23; }
// Calls `isBetterThan` with the worn equipment that this piece would replace, and returns its result. A ring or a
// bracelet can be worn in two places, so it is enough when the result is true for one of them.
template <class F> bool isBetterInAnyPlace(const EquipVO& equip, bool isHero, F isBetterThan) {
    if (isBetterThan(wornBy(isHero, equip.part))) return true;
    return ItemUtil::isPair(equip.part) && isBetterThan(wornBy(isHero, equip.part + 1));
}
// Whether the player's hero can wear the equipment. Without `asksLevel` the hero's level doesn't matter. The second
// parameter is one that scripts pass, but it has no effect.
bool canNYUserEq(const AnyEquip& equip, bool, bool asksLevel) {
    const PetData* hero = firstHero();
    if (!equip || !hero || equip->part > lastPart) return false;
    // Equipment for high levels needs a number of rebirths instead of a level.
    bool hasLevel = equip->tranLvl() ? hero->trangeLvl >= equip->tranLvl() : hero->lvl >= equip->uselvl;
    if (asksLevel && !hasLevel) return false;
    bool isForOtherClass = equip->job && equip->job != hero->faction;
    bool isForOtherSex = equip->sex && equip->sex != hero->gender;
    if (isForOtherClass || isForOtherSex) return false;
    int32_t skill = getSkill_JN(equip->cid);  // 0 if the item teaches no skill
    return !skill || !ItemUtil::isLearned(skill);
}
// Whether the item is usual equipment for one of the player's classes that isn't his first one. Usual equipment can
// only be worn with the first class.
bool isOnlyForMain(const PropsVO& item) {
    const auto& classes = session<UserData>().funArr;
    return !ItemUtil::setOf(item) && classes.size() > 1 && item.job != classes[0] && has(classes, item.job);
}
// Whether the player can use or wear the item. If he can't, and `tell` isn't Silently, he is told why.
bool canUserEq(const AnyItem& item, Tell tell, bool asksLevel) {
    constexpr int32_t wrongClass = -1329, onlyForMainClass = -1330, wrongSex = -1332;
    constexpr int32_t levelTooLow = -1305, rebirthsNeeded = 100521;
    if (!item) return false;
    if (ItemUtil::canUserEq(*item, asksLevel)) return true;
    if (!tell) return false;
    bool isEquipment = dynamic_cast<const EquipVO*>(item.get()) != nullptr;
    bool isForOtherClass = isEquipment && !ItemUtil::canAllFunZhuangBei(*item);
    bool isForOtherSex = ItemUtil::isEqupetSex(*item);
    if (isForOtherClass) AlertCode(isOnlyForMain(*item) ? onlyForMainClass : wrongClass);
    else if (isForOtherSex) AlertCode(wrongSex);
    else if (asksLevel && !hasReached(item->uselvl))
        Alert(item->tranLvl() ? language(rebirthsNeeded, item->tranLvl()) : language(levelTooLow));
    return false;
}
// Whether the hero can wear the equipment, and the player himself doesn't need it.
bool passHeroEq(const AnyEquip& equip) { return canNYUserEq(equip, false, true) && !ItemUtil::isNeeded(*equip); }
// Whether the equipment is for the player's present class.
bool isChuanDai(const AnyEquip& equip, bool asksLevel) {
    return equip && isFor(table("item")[equip->cid], myself().faction) && (!asksLevel || hasReached(equip->uselvl));
}
// Whether the equipment gives more combat power than what the player or his hero wears in its place. The improvements
// of the worn equipment don't count. Treasures are compared by their levels.
bool isEquipZhanli(const AnyEquip& equip, bool isHero) {
    if (!equip) return false;
    auto powerOf = [](const EquipVO& piece) { return ZhanDouLi::equipZhanDouLi(piece.property, piece.job); };
    return isBetterInAnyPlace(*equip, isHero, [&](const Equip& worn) {
        if (!worn) return true;
        if (isTreasure(equip->part)) return equip->reglvl > worn->reglvl;
        return powerOf(*equip) > powerOf(EquipVO(worn->cid));
    });
}
// Whether the hero can wear the equipment, and it gives him more combat power than what he wears.
bool isBetterForHero(const AnyEquip& equip, bool asksLevel) {
    if (!canNYUserEq(equip, false, asksLevel)) return false;
    return isBetterInAnyPlace(*equip, true, [&](const Equip& worn) {
        return !worn || ZhanDouLi::getEqVoValue(equip.get()) > ZhanDouLi::getEqVoValue(worn.get());
    });
}
const OfferAs heroWants("ZhuangBeiTishiView.canTishiHero", isBetterForHero, true);
// Whether the equipment is for a higher level than what the player or his hero wears in its place.
bool canhuiShou3(const AnyEquip& equip, bool isHero) {
    if (!equip) return false;
    return isBetterInAnyPlace(*equip, isHero, [&](const Equip& worn) { return !worn || worn->uselvl < equip->uselvl; });
}
// Whether the hero wears an item of this kind.
bool getNYBagItem(int32_t cid) {
    return any(session<ItemDataManager>().getContainer(SequenceUtil::nyBody),
               [cid](const Item& item) { return item && item->cid == cid; });
}
// Puts wings on the hero at once, because the server reports them later.
void heroChibang(int32_t cid) {
    auto wings = asEquip(MoreUtil::getVobycid(cid));
    if (!wings || getNYBagItem(cid)) return;
    wings->id = SequenceUtil::nyBody + static_cast<int32_t>(EqConst::WING);
    session<ItemDataManager>().update({ItemUpdateVO::ADD, {}, wings->id, 1, wings});
}

// The price for enhancing a part of the body to this level; null if there is no such level.
const Value& costOf(int32_t level) { return table("part_refine")["rafine"][level]; }
// Whether the player has the items for enhancing a part from `level` to the next one. The first parameter is the part
// that scripts pass. It has no effect, because all parts cost the same.
bool canhuaItem(int32_t, int32_t level, Tell tell) {
    const Value& cost = costOf(level + 1);
    if (cost.isNull()) return false;
    int32_t cid = cost.i("item_id");
    bool hasEnough = !cid || heldOf(cid) >= cost.i("item_num");
    if (!hasEnough && tell) Alert("物品数量不足");
    return hasEnough;
}
// Whether the player can pay for enhancing any part of his hero.
bool userHeroRefineTishi() {
    constexpr int heroPage = 1;
    if (!SystemOpen::PageOpen("zb_zhuzao", heroPage, Silently)) return false;
    return any(session<ItemDataManager>().heroPartArr, [](const EquptPart& place) {
        if (place.part > lastPart || place.part == medal) return false;
        const Value& cost = costOf(place.reglvl + 1);
        return !cost.isNull() && MoneyUtil::haveAllMoney(cost.i("copper"), Silently, false);
    });
}
// Whether the player has both materials for any of the special rings.
bool isShowTejieHechengTishi() {
    constexpr int32_t pagesOfRings[] = {1041, 1042, 1043, 1044};
    auto hasMaterials = [](const Value::Field& recipe) {
        const Value &ids = recipe.value["item_id"], &amounts = recipe.value["amount"];
        if (ids.size() < 2 || amounts.size() < 2) return false;
        return heldOf(ids[0].i()) >= amounts[0].i() && heldOf(ids[1].i()) >= amounts[1].i();
    };
    return any(pagesOfRings, [&](int32_t page) { return any(table("foundry")[page].fields(), hasMaterials); });
}

// The merchant's offer for a potion with this effect; null if he has none.
Value getHeroYaoId(const std::string& effect) {
    for (const Value& ware : table("shop")[Merchant::page].items())
        if (table("prop")[ware.i("id")]["effect"].s("name") == effect) return ware;
    return {};
}
// The merchant's offer for an item; empty if he doesn't sell it.
std::optional<ShopVo> getSuiShenShopBuyCid(int32_t cid) {
    const Value& ware = Merchant::wareOf(cid);
    if (ware.isNull()) return {};
    return ShopVo{.cid = cid,
                  .type = table("item")[cid].i("type"),
                  .npcid = Merchant::page,
                  .money = ware.i("price"),
                  .MoneyType = MoneyUtil::Money};
}
// The mall's offer for an item; empty if the mall doesn't sell it.
std::optional<ShopVo> getShopVoByCid(int32_t cid) {
    for (int32_t page : {1, 2, 3})
        for (const Value& ware : table("mall")[page].items())
            if (ware.i("item_id") == cid)
                return ShopVo{.cid = cid,
                              .type = page,
                              .npcType = page,
                              .money = ware.i("price"),
                              .MoneyType = ware.i("pay_type")};
    return {};
}
// Whether the player has used the item as often as he can each day.
bool isUserOver(int32_t cid) {
    const auto& used = *session<ItemUses>().userNumArr;
    int32_t mostPerDay = table("prop")[cid]["limit"].i("day_use_time");
    return mostPerDay && valueIn(used, cid) >= mostPerDay;
}

// Drinks a potion, or opens a pack of potions. With `temporary` = 1 the server may put the content of a pack into the
// temporary bag. If the content fits into the bag, this isn't needed, so it is set to 0.
void useDrug(const Item& item, std::optional<int32_t> temporary) {
    constexpr int32_t levelTooLow = 100524, potionsInPack = 6;
    if (!item) return;
    if (!reachLvl(item->uselvl, Silently)) return alertLanguage(levelTooLow);
    bool hasRoom = !session<ItemDataManager>().IsBagfall(potionsInPack);
    if (item->cid == ItemConst::WanNianXueShuangBao_CID && hasRoom) temporary = 0;
    SendEvent(Events::s_useitem, OwnSlot(*item), 1, 0, temporary, std::nullopt);
}
// Uses a whole stack. With `asks` the player first chooses how many he uses.
void use(const Item& item, bool asks) {
    if (asks) Hooks::usePros(item);
    else ItemDataManager::useAll(item);
}
// Puts equipment on if the player can wear it.
void useMo(const Item& item) {
    auto equip = item ? std::make_shared<EquipVO>(item->cid, item->id) : nullptr;
    if (equip && ItemUtil::canUserEq(*equip)) SendEvent(Events::s_addequip, equip);
}

// A script can have a forge of its own. It reports with these functions how it has changed a piece of equipment.
// czreturn() sets the additional attributes.
void czreturn(const Equip& equip, const std::vector<Washed>& washed) {
    if (!equip) return;
    equip->chongzhu = washed;
    session<ItemDataManager>().announce(equip);
}
// Moves the additional attributes and the enhancement from one piece to another.
void ccreturn(const Equip& from, const Equip& to) {
    if (!from || !to) return;
    to->chongzhu = std::exchange(from->chongzhu, {});
    to->reglvl = std::exchange(from->reglvl, 0);
    to->regnum = std::exchange(from->regnum, from->regmaxnum);
    for (const Equip& equip : {from, to}) session<ItemDataManager>().announce(equip);
}
// Sets a field of the equipment, such as its level.
template <auto field> void setField(const Equip& equip, int32_t value) {
    if (!equip) return;
    (*equip).*field = value;
    session<ItemDataManager>().announce(equip);
}
// Sets the level to which the equipment is enhanced.
void regreturn(const Equip& equip, int32_t level) {
    if (!equip) return;
    NewSoundControl::getInstance().playAudio("regok");
    setField<&EquipVO::reglvl>(equip, level);
}

const Offer<getSkill_JN, getSkill_Arr, getSkill_num, getItemBaoshiGem, haveJie, bagEquip1, passHeroEq, isEquipZhanli,
            canhuiShou3, heroChibang, canhuaItem, userHeroRefineTishi, isShowTejieHechengTishi, getHeroYaoId,
            getSuiShenShopBuyCid, getShopVoByCid, getNYBagItem, isUserOver, useDrug, useMo, ccreturn, czreturn,
            regreturn>
    things("ItemDataManager");
const OfferAs questions[] = {
    {"ItemDataManager.getPuTongSkill", [](int32_t cid) { return isPlainBook(PropsVO(cid)) ? getSkill_JN(cid) : 0; }},
    {"ItemDataManager.getSkill",
     [](int32_t cid) {
         int32_t skill = table("prop")[cid]["effect"].i("value");  // unlike a skill book, which has a list here
         return ItemConst::isType(skill, ItemConst::SKILL) ? skill : 0;
     }},
    {"ItemDataManager.userItem",  // `thing` is an item or a skill
     [](ScriptValue thing, bool, bool asks) {
         auto skill = std::dynamic_pointer_cast<const SkillVO>(fromScript<Hooks::Item>(thing));
         if (skill) Hooks::usePros(skill);
         else use(fromScript<Item>(thing), asks);
     },
     true, false},
    {"ItemDataManager.upDateQiLing",
     [](Equip equip, int32_t level) {
         setField<&EquipVO::qlvl>(equip, level);
         SendEvent(Events::updata_qilinginfo, equip);
     }},
    {"ItemDataManager.upDateTouBao", setField<&EquipVO::jianding>},
    {"ItemDataManager.zhulingback",
     [](Equip equip, bool isDone) {
         if (isDone) setField<&EquipVO::jianding>(equip, 0);
     },
     true},
    {"ItemDataManager.usePro", use, false},
    {"ItemDataManager.useEq",
     [](Equip equip) {
         if (equip) ItemDataManager::use(equip);
     }},
    {"ItemDataManager.UpChangeXiChuan",
     [](ScriptValue equip) {
         czreturn(fromScript<Equip>(equip), fromScript<std::vector<Washed>>(equip.get("chongzhu")));
     }},
    {"ItemDataManager.getNY_byPart", [](int32_t part) { return wornBy(true, part); }},
    {"ItemDataManager.canUserEq", canUserEq, false, true},
    {"ItemDataManager.canHuiShou", [](AnyEquip equip) { return equip && ItemUtil::canHuiShou(*equip); }},
    {"ItemDataManager.canHuiShou2", [](AnyEquip equip) { return equip && ItemUtil::canHuiShou2(*equip); }},
    {"ItemDataManager.getNpcShopPrice", [](int32_t cid) -> Value { return Merchant::wareOf(cid); }},
    {"ItemDataManager.canNYUserEq", canNYUserEq, false, true},
    {"ItemDataManager.isChuanDai", isChuanDai, true},
    {"ItemDataManager.bagItem", Told{bagItem}},
    {"ItemDataManager.bagEquip", Told{[] { return session<ItemDataManager>().bagEquip(); }}},
    {"ItemDataManager.getBagByType",  // for type 0 all slots of the bag, also the empty ones
     [](int32_t type) {
         return type ? itemsInBag([=](const PropsVO& item) { return ItemConst::isType(item.cid, type); })
                     : session<ItemDataManager>().itemarr();
     }},
    {"ItemDataManager.getBaoShiBag",
     [] { return itemsInBag([](const PropsVO& item) { return std::to_string(item.cid).starts_with('3'); }); }},
    {"ItemDataManager.getItemAllNum", [] { return countOf(getSkill_Arr()); }},
    {"ItemDataManager.getPuTongSkillNum", [] { return countOf(itemsInBag(isPlainBook)); }},
    {"ItemDataManager.HcJinengNum",
     [](std::vector<int32_t> ids) {
         return countOf(itemsInBag([&](const PropsVO& item) { return has(ids, item.cid) && isPlainBook(item); }));
     }},
    {"ItemDataManager.isBagByItemID",
     [](int32_t slot) {
         return SequenceUtil::Check(slot, SequenceUtil::sBag) && session<ItemDataManager>().getVobyseq(slot);
     }},
    {"ItemDataManager.isPlayerBody",
     [](int32_t cid) {
         return any(std::initializer_list<int32_t>{EqConst::WEAPON, EqConst::CLOTHING}, [cid](int32_t part) {
             auto worn = wornAt(part);
             return worn && worn->cid == cid;
         });
     }},
    {"ItemDataManager.canOtherFunZhuangBei",
     [](int32_t cid) {
         const Value& item = table("item")[cid];
         return EqConst::islunhui(item.i("part")) || item.i("type") > 100;
     }},
};

// Further events of the bag that only scripts receive.
constexpr auto isMedalShown = [](int32_t part) { return part == medal && UIopenManager::isOpen("chengjiu"); };
const ScriptNews<int32_t> wearsTreasure("r_zhenbao", Events::add_bodyitem, [](int32_t part) {
    return isTreasure(part) ? std::optional(part) : std::nullopt;
});
const ScriptNews<> onBody[] = {
    {"updataWingLevel", Events::add_bodyitem, [](int32_t part) { return part == EqConst::WING; }},
    {"updataHeroChibang", EventOf<int32_t>{{"add_nybodyequipt"}}, [](int32_t part) { return part == EqConst::WING; }},
    {"upGradeMedal", Events::add_bodyitem, isMedalShown},
    {"refreshMedalTiShi", Events::add_bodyitem, isMedalShown}};
const ScriptNews<> changes[] = {{"up_hero_bagdata", Events::eqdata_update},
                                {"up_hero_bagdata", EventOf<int32_t>{{"add_nybodyequipt"}}},
                                {"up_hero_bagdata", EventOf<int32_t>{{"delete_nybodyequipt"}}},
                                {"updataWingTishi", Events::upyuanshen_xing},
                                {"UPDATE_KNIFE_NUM", Events::upyuanshen_xing},
                                {"update_zhuanshengitem", Events::upyuanshen_xing}};
const ScriptNews<> whileOpen[] = {
    {"update_cnt", Events::eqdata_update, [] { return UIopenManager::isOpen("comp"); }},
    {"updataWingPropsVal", Events::eqdata_update, [] { return UIopenManager::isOpen("chengzhang"); }},
    {"upduihuanwashi_hefu", Events::eqdata_update, [] { return UIopenManager::isOpen("hefu"); }},
    {"updata_recoverEqu", Events::eqdata_update, [] { return UIopenManager::isOpen("zhuangbeihuishou"); }}};

}  // namespace
