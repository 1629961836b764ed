// What only scripts ask about the player's things, and about those of his heroes.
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

constexpr int32_t lastPart = 11, medal = 10;  // of what differs by class

template <class F> Items lying(F fits) {
    Items all;
    for (const Item& item : session<ItemDataManager>().itemarr())
        if (item && fits(*item)) all.push_back(item);
    return all;
}
int64_t countOf(const Items& items) {
    int64_t all = 0;
    for (const Item& item : items) all += item->counts;
    return all;
}

// The skill that a book teaches, or 0.
int32_t getSkill_JN(int32_t cid) {
    const Value& effect = table("prop")[cid]["effect"];
    int32_t skill = effect["name"].view() == "skillbook" ? effect["value"][0].i() : 0;
    return ItemConst::isType(skill, ItemConst::SKILL) ? skill : 0;
}
bool isPlainBook(const PropsVO& item) { return getSkill_JN(item.cid) && item.uselvl <= 1; }
Items getSkill_Arr() {
    return lying([](const PropsVO& item) { return getSkill_JN(item.cid) != 0; });
}
Item getSkill_num(int32_t skill) {
    Items books = lying([=](const PropsVO& item) { return skill && getSkill_JN(item.cid) == skill; });
    return books.empty() ? nullptr : books.front();
}
Item getItemBaoshiGem(int32_t part, int32_t level) {
    Items fitting = lying([=](const PropsVO& item) {
        auto* gem = dynamic_cast<const GemVO*>(&item);
        return gem && gem->equip_lvl == level && gem->part == part;
    });
    return fitting.empty() ? nullptr : fitting.front();
}
bool haveJie(int32_t level, int32_t count) {
    Items fitting = lying([=](const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        return equip && equip->jielvl && equip->uselvl == level;
    });
    return std::ssize(fitting) >= std::max(count, 1);
}
// What pages of the forge take: the first two enhance, the next two work on spirits.
Items bagEquip1(int32_t page) {
    return lying([=](const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        return equip && page <= 3 && (page <= 1 ? equip->regmaxnum : equip->maxzhul) > 0;
    });
}
// As the catalogue has them.
Items bagItem() {
    Items all;
    for (const Item& item : lying([](const PropsVO& one) { return ItemConst::isType(one.cid, ItemConst::PROPS); }))
        all.push_back(std::make_shared<PropsVO>(item->cid, item->id));
    return all;
}

const PetData* hero() {
    auto found = std::ranges::find_if(myself().heroId, [](const auto& one) { return one != nullptr; });
    return found == myself().heroId.end() ? nullptr : found->get();
}
Equip wornBy(bool isHero, int32_t part) {
    if (!isHero) return wornAt(part);
    return asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::nyBody + part));
}
bool isTreasure(int32_t part) { return part >= 19 && part <= 23; }
// Of pairs one of both places is enough.
template <class F> bool anyPlace(const EquipVO& equip, bool isHero, F beats) {
    return beats(wornBy(isHero, equip.part)) || (ItemUtil::isPair(equip.part) && beats(wornBy(isHero, equip.part + 1)));
}
bool canNYUserEq(const AnyEquip& equip, bool, bool asksLevel) {
    const PetData* who = hero();
    if (!equip || !who || equip->part > lastPart) return false;
    bool isFree = !asksLevel || (equip->tranLvl() ? who->trangeLvl >= equip->tranLvl() : who->lvl >= equip->uselvl);
    bool isOther = (equip->job && equip->job != who->faction) || (equip->sex && equip->sex != who->gender);
    int32_t skill = getSkill_JN(equip->cid);
    return isFree && !isOther && !(skill && ItemUtil::isLearned(skill));
}
// It is of one of his classes, which wears other things as long as it isn't the main one.
bool isOnlyForMain(const PropsVO& item) {
    const auto& classes = session<UserData>().funArr;
    return !ItemUtil::setOf(item) && classes.size() > 1 && item.job != classes[0] && has(classes, item.job);
}
bool canUserEq(const AnyItem& item, Tell tell, bool asksLevel) {
    if (!item || ItemUtil::canUserEq(*item, asksLevel)) return item != nullptr;
    if (!tell) return false;
    if (dynamic_cast<const EquipVO*>(item.get()) && !ItemUtil::canAllFunZhuangBei(*item))
        AlertCode(isOnlyForMain(*item) ? -1330 : -1329);
    else if (ItemUtil::isEqupetSex(*item)) AlertCode(-1332);
    else if (asksLevel && !hasReached(item->uselvl))
        Alert(item->tranLvl() ? language(100521, item->tranLvl()) : language(-1305));
    return false;
}
bool passHeroEq(const AnyEquip& equip) { return canNYUserEq(equip, false, true) && !ItemUtil::isNeeded(*equip); }
bool isChuanDai(const AnyEquip& equip, bool asksLevel) {
    return equip && isFor(table("item")[equip->cid], myself().faction) && (!asksLevel || hasReached(equip->uselvl));
}
bool isEquipZhanli(const AnyEquip& equip, bool isHero) {
    auto power = [](const EquipVO& piece) { return ZhanDouLi::equipZhanDouLi(piece.property, piece.job); };
    return equip && anyPlace(*equip, isHero, [&](const Equip& worn) {
               if (!worn) return true;
               if (isTreasure(equip->part)) return equip->reglvl > worn->reglvl;
               return power(*equip) > power(EquipVO(worn->cid));
           });
}
const OfferAs heroWants(
    "ZhuangBeiTishiView.canTishiHero",
    [](AnyEquip equip, bool asksLevel) {
        return canNYUserEq(equip, false, asksLevel) && anyPlace(*equip, true, [&](const Equip& worn) {
                   return !worn || ZhanDouLi::getEqVoValue(equip.get()) > ZhanDouLi::getEqVoValue(worn.get());
               });
    },
    true);
bool canhuiShou3(const AnyEquip& equip, bool isHero) {
    return equip && anyPlace(*equip, isHero, [&](const Equip& worn) { return !worn || worn->uselvl < equip->uselvl; });
}
bool getNYBagItem(int32_t cid) {
    return any(session<ItemDataManager>().getContainer(SequenceUtil::nyBody),
               [cid](const Item& item) { return item && item->cid == cid; });
}
// Shows wings on him before the server tells of them.
void heroChibang(int32_t cid) {
    auto wings = asEquip(MoreUtil::getVobycid(cid));
    if (!wings || getNYBagItem(cid)) return;
    wings->id = SequenceUtil::nyBody + static_cast<int32_t>(EqConst::WING);
    session<ItemDataManager>().update({ItemUpdateVO::ADD, {}, wings->id, 1, wings});
}

const Value& costOf(int32_t level) { return table("part_refine")["rafine"][level]; }
bool canhuaItem(int32_t, int32_t level, Tell tell) {
    const Value& cost = costOf(level + 1);
    if (cost.isNull()) return false;
    bool isThere = !cost.i("item_id") || heldOf(cost.i("item_id")) >= cost.i("item_num");
    if (!isThere && tell) Alert("物品数量不足");
    return isThere;
}
bool userHeroRefineTishi() {
    return SystemOpen::PageOpen("zb_zhuzao", 1, Silently) &&
           any(session<ItemDataManager>().heroPartArr, [](const EquptPart& place) {
               const Value& cost = costOf(place.reglvl + 1);
               return place.part <= lastPart && place.part != medal && !cost.isNull() &&
                      MoneyUtil::haveAllMoney(cost.i("copper"), Silently, false);
           });
}
bool isShowTejieHechengTishi() {
    constexpr int32_t ofRings[] = {1041, 1042, 1043, 1044};
    return any(ofRings, [](int32_t kind) {
        return any(table("foundry")[kind].fields(), [](const Value::Field& recipe) {
            const Value &ids = recipe.value["item_id"], &amounts = recipe.value["amount"];
            return ids.size() > 1 && amounts.size() > 1 && heldOf(ids[0].i()) >= amounts[0].i() &&
                   heldOf(ids[1].i()) >= amounts[1].i();
        });
    });
}

Value getHeroYaoId(const std::string& effect) {
    for (const Value& ware : table("shop")[Merchant::page].items())
        if (table("prop")[ware.i("id")]["effect"].s("name") == effect) return ware;
    return {};
}
std::optional<ShopVo> getSuiShenShopBuyCid(int32_t cid) {
    const Value& ware = Merchant::wareOf(cid);
    if (ware.isNull()) return {};
    return ShopVo{.cid = cid,
                  .type = table("item")[cid].i("type"),
                  .npcid = Merchant::page,
                  .money = ware.i("price"),
                  .MoneyType = MoneyUtil::Money};
}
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
bool isUserOver(int32_t cid) {
    const auto& used = *session<ItemUses>().userNumArr;
    int32_t most = table("prop")[cid]["limit"].i("day_use_time");
    return most && valueIn(used, cid) >= most;
}

void useDrug(const Item& item, std::optional<int32_t> temporary) {
    constexpr int32_t tooLow = 100524, roomy = 6;
    if (!item) return;
    if (!reachLvl(item->uselvl, Silently)) return alertLanguage(tooLow);
    bool hasRoom = !session<ItemDataManager>().IsBagfall(roomy);
    if (item->cid == ItemConst::WanNianXueShuangBao_CID && hasRoom) temporary = 0;
    SendEvent(Events::s_useitem, OwnSlot(*item), 1, 0, temporary, std::nullopt);
}
// With `asks` he says how many of a pile.
void use(const Item& item, bool asks) {
    if (asks) Hooks::usePros(item);
    else ItemDataManager::useAll(item);
}
void useMo(const Item& item) {
    auto equip = item ? std::make_shared<EquipVO>(item->cid, item->id) : nullptr;
    if (equip && ItemUtil::canUserEq(*equip)) SendEvent(Events::s_addequip, equip);
}

// What a forge of the package's own has made of a piece.
void czreturn(const Equip& equip, const std::vector<Washed>& washed) {
    if (!equip) return;
    equip->chongzhu = washed;
    session<ItemDataManager>().announce(equip);
}
void ccreturn(const Equip& from, const Equip& to) {
    if (!from || !to) return;
    to->chongzhu = std::exchange(from->chongzhu, {});
    to->reglvl = std::exchange(from->reglvl, 0);
    to->regnum = std::exchange(from->regnum, from->regmaxnum);
    for (const Equip& equip : {from, to}) session<ItemDataManager>().announce(equip);
}
template <auto field> void become(const Equip& equip, int32_t number) {
    if (!equip) return;
    (*equip).*field = number;
    session<ItemDataManager>().announce(equip);
}
void regreturn(const Equip& equip, int32_t level) {
    if (!equip) return;
    NewSoundControl::getInstance().playAudio("regok");
    become<&EquipVO::reglvl>(equip, level);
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
         int32_t skill = table("prop")[cid]["effect"].i("value");  // a book names more than its skill
         return ItemConst::isType(skill, ItemConst::SKILL) ? skill : 0;
     }},
    {"ItemDataManager.userItem",  // also a skill
     [](ScriptValue thing, bool, bool asks) {
         auto skill = std::dynamic_pointer_cast<const SkillVO>(fromScript<Hooks::Item>(thing));
         skill ? Hooks::usePros(skill) : use(fromScript<Item>(thing), asks);
     },
     true, false},
    {"ItemDataManager.upDateQiLing",
     [](Equip equip, int32_t level) {
         become<&EquipVO::qlvl>(equip, level);
         SendEvent(Events::updata_qilinginfo, equip);
     }},
    {"ItemDataManager.upDateTouBao", become<&EquipVO::jianding>},
    {"ItemDataManager.zhulingback",
     [](Equip equip, bool isDone) {
         if (isDone) become<&EquipVO::jianding>(equip, 0);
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
    {"ItemDataManager.getBagByType",  // without one the bag itself, with its empty places
     [](int32_t type) {
         return type ? lying([=](const PropsVO& item) { return ItemConst::isType(item.cid, type); })
                     : session<ItemDataManager>().itemarr();
     }},
    {"ItemDataManager.getBaoShiBag",
     [] { return lying([](const PropsVO& item) { return std::to_string(item.cid).starts_with('3'); }); }},
    {"ItemDataManager.getItemAllNum", [] { return countOf(getSkill_Arr()); }},
    {"ItemDataManager.getPuTongSkillNum", [] { return countOf(lying(isPlainBook)); }},
    {"ItemDataManager.HcJinengNum",
     [](std::vector<int32_t> ids) {
         return countOf(lying([&](const PropsVO& item) { return has(ids, item.cid) && isPlainBook(item); }));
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

// What the bag tells besides.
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
