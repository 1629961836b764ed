#include "gamedata/ItemUses.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"

bool ItemUses::isBottle(int32_t cid) {
    return BottleKind::find(table("item")[cid].i("type")) && !table("prop")[cid]["effect"].isNull();
}

bool ItemUses::isOfUse(const PropsVO& bottle) {
    const Value& effect = table("prop")[bottle.cid]["effect"];
    return effect["name"].view() != "up_level" || !hasReached(effect.i("last")) || effect.i("percent") > 0;
}

int32_t ItemUses::mostToday(const PropsVO& bottle) {
    constexpr int32_t usual = 10;
    return bottle.type == ZhiShen ? table("prop")[bottle.cid]["limit"].i("day_use_time", usual) : usual;
}

int32_t ItemUses::today(const PropsVO& bottle) const {
    if (bottle.type == ZhiShen) return bottle.exp_ci;
    auto known = drunk->find(bottle.type);
    return known == drunk->end() ? 0 : known->second.times;
}

int32_t ItemUses::treasureGrade(int32_t cid) {
    const Value& effect = table("prop")[cid]["effect"];
    return effect["name"].view() == "treasure" ? effect["value"][0].i() : 0;
}

bool ItemUses::useTreasureMap() {
    for (const auto& item : session<ItemDataManager>().itemarr())
        if (item && treasureGrade(item->cid)) return ItemDataManager::use(item), true;
    return false;
}

// Privileges give more of those that count together.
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
    const Value& together = table("fight_sundry")[9][0];
    bool isOne = any(together.items(), [&](const Value& id) { return id.i() == cid; });
    return isOne ? together[0].i() : cid;
}

void ItemUses::arrived(const std::shared_ptr<PropsVO>& item) {
    if (!SequenceUtil::Check(item->id, SequenceUtil::sBag)) return;
    if (table("prop")[item->cid]["limit"].i("day_use_time") > 0) (*userNumArr)[jinZhuanId(item->cid)] = item->exp_ci;
    // The next ones of a type say the same, or what is counted here already.
    if (isBottle(item->cid)) drunk->try_emplace(item->type, Drunk{item->exp_ci, item->exp_vipci});
    tellOfFull(item);
}

void ItemUses::tellOfFull(const std::shared_ptr<PropsVO>& item) {
    if (item->qiu_san != 2 || !hasReached(item->uselvl)) return;
    if (!SequenceUtil::Check(item->id, SequenceUtil::sBag)) return;  // not out of the warehouse
    const BottleKind* kind = BottleKind::find(item->type);
    if (!kind) return;
    auto& full = this->*kind->full;
    if (!full || isUsedUp(*full)) full = item;
    if (!isUsedUp(*item) && isOfUse(*item)) SendEvent(Events::zhutishi, kind->prompt);
}

const BottleKind* BottleKind::find(int32_t type) {
    static constexpr BottleKind kinds[] = {{ItemUses::Experience, 6, "chaojijingyan", 101222, &ItemUses::chaojiVo},
                                           {ItemUses::Inner, 22, "chaojineigong", 101322, &ItemUses::chaojiNeiGVo},
                                           {ItemUses::ZhiShen, 23, "zhishengping", 215484, &ItemUses::zhishengGVo}};
    auto found = std::ranges::find(kinds, type, &BottleKind::type);
    return found == std::end(kinds) ? nullptr : found;
}
