#include "Bag.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "Tasks.h"
#include "Wardrobe.h"

#include <ranges>

namespace items {

using namespace demo;

constexpr int32_t notUsable = 18068, tooLow = -1305, enoughToday = -1493, notNeeded = -1494, ingots = 1;

// In the battle against the dead one puts everything on anew.
void dressAgain(Role& role) {
    Bag& bag = role.get<Bag>();
    role.send(listContainer, ContainerList{SequenceUtil::sSangShiBody, 0, {}});
    for (int32_t set : SequenceUtil::funSeqArr)
        for (const ItemRecord& item : bag.list(set).items) bag.change(item);
    bag.changeWorn();
}

void show(Role& role, int32_t container) {
    if (container == SequenceUtil::sSangShiBody) return dressAgain(role);
    if (isOutOfReach(role, container)) return role.send(listContainer, ContainerList{container, 0, {}});
    const Bag& bag = role.get<Bag>();
    int32_t usual = container == SequenceUtil::sSangShiBag ? int32_t{SequenceUtil::sBag} : container;
    for (auto tell : OnTold::all()) tell(role, bag.list(usual).items);
    ContainerList all = bag.list(usual);
    all.container = container;
    for (ItemRecord& item : all.items) {
        for (auto fill : OnRecord::all()) fill(role, item);
        item.seq = toldSlot(role, item.seq);
    }
    if (int32_t cover = container == SequenceUtil::sBody ? coverOf(role) : 0)
        all.items.push_back({.seq = int32_t{SequenceUtil::sBody} + EqConst::MOUNT_SHIZ, .cid = cover});
    role.send(listContainer, all);
}
const OnCommand list(listContainer, [](Role& role, int32_t container) {
    show(role, container);
    return NoAnswer{};
});
const OnCommand sort(sortContainer,
                     [](Role& role, OwnSlot container) { role.get<Bag>().sort(usualSlot(role, container)); });
const OnCommand swap(swapItems, [](Role& role, OwnSlot slot, OwnSlot other) {
    role.get<Bag>().swap(usualSlot(role, slot), usualSlot(role, other));
});
const OnCommand split(splitItem, [](Role& role, const SlotCount& part) {
    role.get<Bag>().split(usualSlot(role, part.id), part.counts);
});
const OnCommand store(Events::depositItem, [](Role& role, const SlotCount& part) {
    role.get<Bag>().move(usualSlot(role, part.id), part.counts, SequenceUtil::sCangKu);
});
const OnCommand takeBack(Events::takeItem, [](Role& role, const SlotCount& part) {
    role.get<Bag>().move(usualSlot(role, part.id), part.counts, SequenceUtil::sBag);
});

// Over a slow link he may ask twice. What he took off lies there by then, and isn't meant.
void wearIt(Role& role, int32_t cid, int32_t seq) {
    constexpr int32_t noItem = -1403;
    if (role.get<Bag>().at(seq).cid != cid) throw Refused{noItem};
    role.get<Bag>().wear(seq);
}
const OnCommand wear(wearItem,
                     [](Role& role, const WearItem& item) { wearIt(role, item.cid, usualSlot(role, item.seq)); });
const OnCommand wearThere(wearInSiege,
                          [](Role& role, int32_t cid, OwnSlot slot) { wearIt(role, cid, usualSlot(role, slot)); });
const OnCommand takeOff(takeOffItem, [](Role& role, OwnSlot slot) { role.get<Bag>().takeOff(usualSlot(role, slot)); });

// How often a character has used things today that aren't for every hour.
struct DayUses {
    static constexpr const char* saved = "uses";
    explicit DayUses(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(date, counts); }

    int32_t& of(int32_t cid) {
        if (role.server.updateDay(date)) counts.clear();
        return counts[ItemUses::jinZhuanId(cid)];
    }
    Role& role;
    int32_t date = 0;
    std::map<int32_t, int32_t> counts;
};
int32_t usesOf(const Role& role, int32_t cid) { return ItemUses::perDay(cid, privilegeOf(role)); }

// Bottles are drunk in their own window.
auto useOf(int32_t cid) {
    return OnUse::find(ItemUses::isBottle(cid) ? "" : table("prop")[cid]["effect"]["name"].view());
}

// Each of them says how often it was today.
const OnRecord counted([](Role& role, ItemRecord& item) {
    if (usesOf(role, item.cid) && useOf(item.cid)) item.exp_ci = role.get<DayUses>().of(item.cid);
});

// None goes while his client only begins: it would still show it on him.
void endOver(Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    const ItemRecord* item = bag.inSlot(seq);
    if (!item || keepsUntil(*item) > role.server.seconds() || !role.gate || !role.gate->isReady) return;
    std::string name = table("item")[item->cid].s("name");
    bag.end(seq);
    role.get<Mailbox>().send({.title = name + "已到期", .text = "你的" + name + "已经到期，不能再用了。"});
}
// Some things keep for a while only, from when they came. One that is over already goes behind the command that has
// brought it.
void age(Role& role, const std::vector<ItemRecord>& items) {
    int32_t now = role.server.seconds();
    for (ItemRecord item : items) {
        int32_t keeps = table("item")[item.cid].i("last_time");
        if (!keeps) continue;
        if (!item.exp_qiu || item.exp_qiu > now) {
            item.exp_qiu = now;
            item.never = keeps;
            role.get<Bag>().change(item);
        }
        role.server.after(std::max(keepsUntil(item) - now, 0) * int64_t{1000}, role, item.seq, endOver);
    }
}
const OnTold ages(age);
const OnDeed entered([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed == Deed::Returned && scene == Map_SangShi) role.get<Bag>().changeWorn();  // his client has undressed him
    if (deed == Deed::Entered)
        for (int32_t container : {SequenceUtil::sBag, SequenceUtil::sBody, SequenceUtil::shizhuang})
            age(role, role.get<Bag>().list(container).items);
});

ItemCount use(Role& role, OwnSlot slot, int32_t count) {
    Bag& bag = role.get<Bag>();
    const ItemRecord item = bag.at(usualSlot(role, slot));
    const Value& effect = table("prop")[item.cid]["effect"];
    auto known = useOf(item.cid);
    if (!known || count < 1 || count > item.counts) throw Refused{notUsable};
    if (table("item")[item.cid].i("lvl") > role.record.lvl) throw Refused{tooLow};
    int64_t most = std::min(known->helps(role, effect), known->fits(role, effect));
    count = static_cast<int32_t>(std::min<int64_t>(count, most));
    if (count <= 0) throw Refused{notNeeded};
    int32_t perDay = usesOf(role, item.cid);
    if (perDay && role.get<DayUses>().of(item.cid) + count > perDay) throw Refused{enoughToday};
    known->does(role, effect, count);
    bag.take(item.seq, count, Went::Used);
    if (perDay) role.get<DayUses>().of(item.cid) += count;
    did(role, Deed::Used, item.cid, count);
    return {item.cid, count};
}
const OnCommand useOne(useItem, [](Role& role, const UseItem& item) { return use(role, item.seq, item.count); });
// His client names no more than help him, but doesn't know how much room a gift needs.
const OnCommand useAll(useItems, [](Role& role, const std::vector<SlotCount>& items) {
    forEach(items, [&](const SlotCount& item) {
        if (use(role, item.id, item.counts).count < item.counts) throw Refused{Texts::bagFull};
    });
    return NoAnswer{};
});

// What is in a gift comes into the bag, as many of them as there is room for; not so what is for the other gender.
std::vector<ItemCount> inside(const Role& role, const Value& award) {
    std::vector<ItemCount> all;
    int64_t place = 0;
    for (const Value& item : award["award_item"].items()) {
        int32_t sex = table("item")[item.i()].i("sex"), count = award["award_num"][place++].i(1);
        if (!sex || sex == role.record.gender) all.push_back({item.i(), count});
    }
    return all;
}
const Value& awardOf(const Value& effect) { return table("gamegift")[effect.s("value")]["award"][0]; }
int64_t giftsThatFit(Role& role, const Value& effect) {
    constexpr int64_t most = 999;  // in a slot
    auto [items, counts] = listsOf(inside(role, awardOf(effect)));
    auto all = std::views::iota(int64_t{1}, most + 1);
    auto tooMany = std::ranges::partition_point(
        all, [&](int64_t times) { return role.get<Bag>().hasRoomFor(items, counts, times); });
    return tooMany == all.begin() ? throw Refused{Texts::bagFull} : *tooMany - 1;
}
const OnUse gift(
    "gamegift", OnUse::always,
    // What vouchers open is his alone.
    [](Role& role, const Value& effect, int32_t count) {
        Bag& bag = role.get<Bag>();
        const Value& award = awardOf(effect);
        int64_t price = award.i("gold") * int64_t{count};
        bool isBound = bag.vouchersFor(price) > 0;
        bag.spend(ingots, price);
        for (const ItemCount& item : inside(role, award))
            bag.give(item.cid, item.count * int64_t{count}, Came::Reward, 0, isBound);
    },
    giftsThatFit);

}  // namespace items
