#include "gamedata/ItemUses.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"

namespace {

constexpr int32_t usualLimit = 10;  // bottles a day

int32_t limitOf(const PropsVO& bottle) {
    bool isOwn = bottle.cid >= "210201179" && bottle.cid <= "210201182";
    return isOwn ? table("prop")[bottle.cid]["limit"].i("day_use_time", usualLimit) : usualLimit;
}

}  // namespace

const ItemUses::BottleKind ItemUses::bottles[] = {
    {Inner, "chaojineigong", 22, 101322, &ItemUses::chaojiNeiGVo, &ItemUses::nei_ci},
    {Experience, "chaojijingyan", 6, 101222, &ItemUses::chaojiVo, &ItemUses::exp_ci},
    {ZhiShen, "zhishengping", 23, 215484, &ItemUses::zhishengGVo, &ItemUses::zhi_ci},
};

// Another day: the bag, which is asked for again, has the new counts.
ItemUses::ItemUses() {
    addEvent(Events::zeroclear_event, [this] {
        userNumArr.clear(), counted_.clear();
        exp_ci = exp_vipci = nei_ci = nei_vipci = zhi_ci = 0;
    });
}

bool ItemUses::isBottle(const std::string& cid) {
    return std::ranges::count(bottles, table("item")[cid].i("type"), &BottleKind::type) &&
           !table("prop")[cid]["effect"].isNull();
}

bool ItemUses::isOfUse(const PropsVO& bottle) {
    const Value& effect = table("prop")[bottle.cid]["effect"];
    return effect["name"].view() != "up_level" || !hasReached(effect.i("last")) || effect.i("percent") > 0;
}

int32_t ItemUses::treasureGrade(const std::string& cid) {
    const Value& effect = table("prop")[cid]["effect"];
    return effect["name"].view() == "treasure" ? effect["value"][0].i() : 0;
}

bool ItemUses::useTreasureMap() {
    for (const auto& item : session<ItemDataManager>().itemarr())
        if (item && treasureGrade(item->cid)) return ItemDataManager::use(item), true;
    return false;
}

// Privileges give more of those that count together.
int32_t ItemUses::perDay(const std::string& cid, const Value& privilege) {
    int32_t count = table("prop")[cid]["limit"].i("day_use_time");
    bool isBrick = any(table("fight_sundry")[9][0].items(), [&](const Value& id) { return id.s() == cid; });
    return count && isBrick ? count + privilege.i("jinzhuan_num") : count;
}

std::optional<int32_t> ItemUses::left(const PropsVO& item) const {
    int32_t count = perDay(item.cid, session<UserData>().getCurrTeQuan());
    if (!count) return {};
    auto today = userNumArr.find(jinZhuanId(item.cid));
    return count - std::max(today == userNumArr.end() ? 0 : today->second, item.exp_ci);
}

std::string ItemUses::jinZhuanId(const std::string& cid) {
    const Value& together = table("fight_sundry")[9][0];
    bool isOne = any(together.items(), [&](const Value& id) { return id.s() == cid; });
    return isOne ? together[0].s() : cid;
}

void ItemUses::arrived(const std::shared_ptr<PropsVO>& item) {
    if (table("prop")[item->cid]["limit"].i("day_use_time") > 0) userNumArr[jinZhuanId(item->cid)] = item->exp_ci;
    if (isBottle(item->cid) && counted_.insert(item->type).second)
        switch (item->type) {  // all bottles of a type carry the same count
            case Experience: exp_ci = item->exp_ci, exp_vipci = item->exp_vipci; break;
            case Inner: nei_ci = item->exp_ci, nei_vipci = item->exp_vipci; break;
            case ZhiShen: zhi_ci = item->exp_ci; break;
        }
    tellOfFull(item);
}

void ItemUses::tellOfFull(const std::shared_ptr<PropsVO>& item) {
    if (item->qiu_san != 2 || !hasReached(item->uselvl) || !isBottle(item->cid)) return;
    if (!SequenceUtil::Check(item->id, SequenceUtil::sBag)) return;  // nobody drinks in the warehouse
    const BottleKind& kind = bottle(item->type);
    if (this->*kind.today >= limitOf(*item)) return;
    this->*kind.full = item;
    if (isOfUse(*item)) SendEvent(Events::zhutishi, kind.prompt);
}
