#include "gamedata/ItemUses.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"

bool ItemUses::isBottle(int32_t cid) {
    int32_t type = table("item")[cid].i("type");
    bool isOre = type == ZhiShen && table("prop")[cid]["effect"].isNull();  // it has the same type, but no effect
    return BottleKind::find(type) && !isOre;
}

namespace {

constexpr const char *notNeeded = "现在用不上，没有使用", *lifeIsFull = "生命已满，用不上{0}",
                     *manaIsFull = "魔法已满，用不上{0}", *luckIsHighest = "215457";

const OfUse rows[] = {
    {"blood_magic",
     [](const Value& effect) { return Growth::portions(myself().maxhp - myself().hp, effect.i("value")); }, lifeIsFull},
    {"magic", [](const Value& effect) { return Growth::portions(myself().maxmp - myself().mp, effect.i("value")); },
     manaIsFull},
    // The item raises the player to the level `last`. A player who has already reached it gets `percent` of a level's
    // experience, which is 0 for most of these items.
    {"up_level",
     [](const Value& effect) {
         bool isLast = table("title")["level"][myself().lvl].i("exp") <= 0;
         return int64_t{!isLast && (!hasReached(effect.i("last")) || effect.i("percent") > 0)};
     },
     notNeeded},
    {"vip_trial", [](const Value&) { return session<UserData>().vipNum() ? 0 : INT64_MAX; }, notNeeded},
    {"lucky",
     [](const Value&) {
         constexpr int64_t luckiest = 9;
         auto weapon = wornAt(EqConst::WEAPON);
         return weapon ? luckiest - weapon->lucky : luckiest;
     },
     luckIsHighest},
};

const Help* helpOf(const PropsVO& item) {
    // Bottles with inner power have the same effect as pills for it.
    std::string_view effect =
        item.type == ItemUses::Inner ? "neigong" : table("prop")[item.cid]["effect"]["name"].view();
    return OfUse::find(effect);
}
// How many items of this kind would help the player now, whatever the daily limit is.
int64_t helping(const PropsVO& item) {
    const Help* help = helpOf(item);
    return help ? help->count(table("prop")[item.cid]["effect"]) : INT64_MAX;
}

}  // namespace

bool ItemUses::isOfUse(const PropsVO& item) { return helping(item) > 0; }

int64_t ItemUses::ofUse(const PropsVO& item) const {
    int64_t today = left(item) ? *left(item) : INT64_MAX;
    return std::max<int64_t>(std::min(today, helping(item)), 0);
}

void ItemUses::tellWhyNone(const PropsVO& item) const {
    if (isOfUse(item)) tellLeft(item, 0);
    else Prompts::alert(fillIn(language(helpOf(item)->none), {item.name}));
}

void ItemUses::tellLeft(const PropsVO& item, int32_t today) {
    bool isBrick = table("fight_sundry")[9][0][0].i() == jinZhuanId(item.cid);
    Prompts::alert(language(isBrick ? 100517 : 100523, item.name, today));
}

int32_t ItemUses::mostToday(const PropsVO& bottle) {
    constexpr int32_t usual = 10;
    return bottle.type == ZhiShen ? table("prop")[bottle.cid]["limit"].i("day_use_time", usual) : usual;
}

int32_t ItemUses::today(const PropsVO& bottle) const {
    if (bottle.type == ZhiShen) return bottle.exp_ci;  // bottles with levels are counted for each kind, not together
    auto known = drunk->find(bottle.type);
    return known == drunk->end() ? 0 : known->second.times;
}

int32_t ItemUses::treasureGrade(int32_t cid) {
    const Value& effect = table("prop")[cid]["effect"];
    return effect["name"].view() == "treasure" ? effect["value"][0].i() : 0;
}

bool ItemUses::useTreasureMap() {
    const auto& store = session<ItemDataManager>();
    for (const auto& item : store.itemarr()) {
        bool isMap = item && treasureGrade(item->cid);
        if (!isMap || store.isGrey(item->id)) continue;
        ItemDataManager::use(item);
        return true;
    }
    return false;
}

int32_t ItemUses::perDay(int32_t cid, const Value& privilege) {
    int32_t count = table("prop")[cid]["limit"].i("day_use_time");
    bool isBrick = any(table("fight_sundry")[9][0].items(), [&](const Value& id) { return id.i() == cid; });
    return count && isBrick ? count + privilege.i("jinzhuan_num") : count;
}

std::optional<int32_t> ItemUses::left(const PropsVO& item) const {
    int32_t count = perDay(item.cid, session<UserData>().getCurrTeQuan());
    if (!count) return {};
    auto today = userNumArr->find(jinZhuanId(item.cid));
    return today == userNumArr->end() ? count : count - today->second;
}

int32_t ItemUses::jinZhuanId(int32_t cid) {
    const Value& bricks = table("fight_sundry")[9][0];
    bool isBrick = any(bricks.items(), [&](const Value& id) { return id.i() == cid; });
    return isBrick ? bricks[0].i() : cid;
}

void ItemUses::arrived(const std::shared_ptr<PropsVO>& item) {
    if (!SequenceUtil::Check(item->id, SequenceUtil::sBag)) return;
    if (table("prop")[item->cid]["limit"].i("day_use_time") > 0) (*userNumArr)[jinZhuanId(item->cid)] = item->exp_ci;
    // Takes the number of bottles that the player has drunk today only from the first bottle of each type. Afterwards
    // the client counts them itself, because another bottle in the bag may still contain an older number.
    if (isBottle(item->cid)) drunk->try_emplace(item->type, Drunk{item->exp_ci, item->exp_vipci});
}

const BottleKind* BottleKind::find(int32_t type) {
    static constexpr BottleKind kinds[] = {{ItemUses::Experience, "chaojijingyan", 101222, &ItemUses::chaojiVo},
                                           {ItemUses::Inner, "chaojineigong", 101322, &ItemUses::chaojiNeiGVo},
                                           {ItemUses::ZhiShen, "zhishengping", 215484, &ItemUses::zhishengGVo}};
    auto found = std::ranges::find(kinds, type, &BottleKind::type);
    return found == std::end(kinds) ? nullptr : found;
}
