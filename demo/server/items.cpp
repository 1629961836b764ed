// The items in the player's containers: listing, moving, wearing and using them, items that expire, and gifts.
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

constexpr int32_t notUsable = 18068, levelTooLow = -1305, enoughToday = -1493, notNeeded = -1494, ingots = 1;

// In the zombies' siege (丧尸) the player wears nothing at first. The client gets an empty list, and then each piece of
// his usual equipment as a new one.
void dressForSiege(Role& role) {
    Bag& bag = role.get<Bag>();
    role.send(listContainer, ContainerList{SequenceUtil::sSangShiBody, 0, {}});
    for (int32_t set : SequenceUtil::funSeqArr)
        for (const ItemRecord& item : bag.list(set).items) bag.change(item);
    bag.changeWorn();
}

// Sends the items of a container to the client.
void sendContainer(Role& role, int32_t container) {
    if (container == SequenceUtil::sSangShiBody) {
        dressForSiege(role);
        return;
    }
    if (isOutOfReach(role, container)) {
        role.send(listContainer, ContainerList{container, 0, {}});
        return;
    }
    const Bag& bag = role.get<Bag>();
    int32_t usual = container == SequenceUtil::sSangShiBag ? int32_t{SequenceUtil::sBag} : container;
    // The bag is read twice, because the listeners of OnTold can change its items, for example when one has expired.
    for (auto tell : OnTold::all()) tell(role, bag.list(usual).items);
    ContainerList list = bag.list(usual);
    list.container = container;
    for (ItemRecord& item : list.items) {
        for (auto fill : OnRecord::all()) fill(role, item);
        item.seq = toldSlot(role, item.seq);
    }
    // An outfit for the mount isn't kept in a slot, but the client shows it there.
    int32_t mountCover = container == SequenceUtil::sBody ? coverOf(role) : 0;
    if (mountCover)
        list.items.push_back({.seq = int32_t{SequenceUtil::sBody} + EqConst::MOUNT_SHIZ, .cid = mountCover});
    role.send(listContainer, list);
}
const OnCommand list(listContainer, [](Role& role, int32_t container) {
    sendContainer(role, container);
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
const OnCommand deposit(Events::depositItem, [](Role& role, const SlotCount& part) {
    role.get<Bag>().move(usualSlot(role, part.id), part.counts, SequenceUtil::sCangKu);
});
const OnCommand takeBack(Events::takeItem, [](Role& role, const SlotCount& part) {
    role.get<Bag>().move(usualSlot(role, part.id), part.counts, SequenceUtil::sBag);
});

// Puts on the item `cid` from the slot `seq`. If the connection is slow, the player may send the command twice. Then
// the slot already contains the item that he wore before, and the second command is refused.
void putOn(Role& role, int32_t cid, int32_t seq) {
    constexpr int32_t noItem = -1403;
    if (role.get<Bag>().at(seq).cid != cid) throw Refused{noItem};
    role.get<Bag>().wear(seq);
}
const OnCommand wear(wearItem,
                     [](Role& role, const WearItem& item) { putOn(role, item.cid, usualSlot(role, item.seq)); });
const OnCommand wearDuringSiege(wearInSiege,
                                [](Role& role, int32_t cid, OwnSlot slot) { putOn(role, cid, usualSlot(role, slot)); });
const OnCommand takeOff(takeOffItem, [](Role& role, OwnSlot slot) { role.get<Bag>().takeOff(usualSlot(role, slot)); });

// Some items can only be used a limited number of times a day. This counts how often the player has used them today.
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
// Returns how often the player can use the item each day; 0 for any number.
int32_t dailyLimit(const Role& role, int32_t cid) { return ItemUses::perDay(cid, privilegeOf(role)); }

// Returns the function for using the item; null if it can't be used. Bottles can only be drunk in their own window.
auto useOf(int32_t cid) {
    return OnUse::find(ItemUses::isBottle(cid) ? "" : table("prop")[cid]["effect"]["name"].view());
}

// The record of an item with a daily limit tells the client how often the player has used it today.
const OnRecord counted([](Role& role, ItemRecord& item) {
    if (dailyLimit(role, item.cid) && useOf(item.cid)) item.exp_ci = role.get<DayUses>().of(item.cid);
});

// Removes the item in the slot if it has expired, and informs the player by mail. While the client is still logging in
// the item stays, because the client would go on showing it on the player.
void removeExpired(Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    const ItemRecord* item = bag.inSlot(seq);
    if (!item || keepsUntil(*item) > role.server.seconds()) return;
    bool isClientReady = role.gate && role.gate->isReady;
    if (!isClientReady) return;
    std::string name = table("item")[item->cid].s("name");
    bag.end(seq);
    role.get<Mailbox>().send({.title = name + "已到期", .text = "你的" + name + "已经到期，不能再用了。"});
}

// Some items expire a while after the player has got them. This starts their time if it hasn't begun yet, and sets a
// timer for the end. `exp_qiu` is the second in which the time has begun, `never` the number of seconds. An item whose
// time is already over is removed after the present command has ended.
void watchExpiry(Role& role, const std::vector<ItemRecord>& items) {
    int32_t now = role.server.seconds();
    for (ItemRecord item : items) {
        int32_t lifetime = table("item")[item.cid].i("last_time");
        if (!lifetime) continue;
        bool hasBegun = item.exp_qiu && item.exp_qiu <= now;
        if (!hasBegun) {
            item.exp_qiu = now;
            item.never = lifetime;
            role.get<Bag>().change(item);
        }
        int32_t secondsLeft = std::max(keepsUntil(item) - now, 0);
        role.server.after(secondsLeft * int64_t{1000}, role, item.seq, removeExpired);
    }
}
const OnTold newItems(watchExpiry);
const OnDeed entered([](Role& role, Deed deed, int32_t scene, int32_t) {
    // After a login in the siege the client shows the player undressed, so it gets his equipment again.
    if (deed == Deed::Returned && scene == Map_SangShi) role.get<Bag>().changeWorn();
    if (deed == Deed::Entered)
        for (int32_t container : {SequenceUtil::sBag, SequenceUtil::sBody, SequenceUtil::shizhuang})
            watchExpiry(role, role.get<Bag>().list(container).items);
});

// Uses up to `wantedCount` items of the slot, but only as many as are useful to the player now. Returns the number of
// used items.
ItemCount use(Role& role, OwnSlot slot, int32_t wantedCount) {
    Bag& bag = role.get<Bag>();
    const ItemRecord item = bag.at(usualSlot(role, slot));
    const Value& effect = table("prop")[item.cid]["effect"];
    auto itemUse = useOf(item.cid);
    if (!itemUse || wantedCount < 1 || wantedCount > item.counts) throw Refused{notUsable};
    if (table("item")[item.cid].i("lvl") > role.record.lvl) throw Refused{levelTooLow};
    int64_t usefulCount = std::min(itemUse->helps(role, effect), itemUse->fits(role, effect));
    auto count = static_cast<int32_t>(std::min<int64_t>(wantedCount, usefulCount));
    if (count <= 0) throw Refused{notNeeded};
    int32_t limit = dailyLimit(role, item.cid);
    if (limit && role.get<DayUses>().of(item.cid) + count > limit) throw Refused{enoughToday};
    itemUse->does(role, effect, count);
    bag.take(item.seq, count, Went::Used);
    if (limit) role.get<DayUses>().of(item.cid) += count;
    did(role, Deed::Used, item.cid, count);
    return {item.cid, count};
}
const OnCommand useOne(useItem, [](Role& role, const UseItem& item) { return use(role, item.seq, item.count); });
// Uses items of several slots. The client only asks for as many as are useful. If fewer were used, the reason is that
// the bag has no room for the content of a gift, which the client can't know.
const OnCommand useSeveral(useItems, [](Role& role, const std::vector<SlotCount>& items) {
    forEach(items, [&](const SlotCount& item) {
        int32_t usedCount = use(role, item.id, item.counts).count;
        if (usedCount < item.counts) throw Refused{Texts::bagFull};
    });
    return NoAnswer{};
});

// Gifts are items that contain other items. Some of them cost ingots to open.

// Returns the content of a gift for this player. Items for the other gender are left out.
std::vector<ItemCount> contentOf(const Role& role, const Value& award) {
    std::vector<ItemCount> content;
    int64_t place = 0;
    for (const Value& item : award["award_item"].items()) {
        int32_t gender = table("item")[item.i()].i("sex"), count = award["award_num"][place].i(1);
        ++place;
        if (!gender || gender == role.record.gender) content.push_back({item.i(), count});
    }
    return content;
}
const Value& awardOf(const Value& effect) { return table("gamegift")[effect.s("value")]["award"][0]; }

// Returns how many of these gifts the player can open before his bag is full. It refuses the command if that is none.
int64_t giftsThatFit(Role& role, const Value& effect) {
    constexpr int64_t mostInSlot = 999;
    auto [items, counts] = listsOf(contentOf(role, awardOf(effect)));
    auto hasRoomFor = [&](int64_t gifts) { return role.get<Bag>().hasRoomFor(items, counts, gifts); };
    // A binary search for the first number of gifts that has no room.
    auto numbers = std::views::iota(int64_t{1}, mostInSlot + 1);
    auto tooMany = std::ranges::partition_point(numbers, hasRoomFor);
    if (tooMany == numbers.begin()) throw Refused{Texts::bagFull};
    return *tooMany - 1;
}

// If the player pays with vouchers, the content is bound to him, so that he can't trade it.
void openGifts(Role& role, const Value& effect, int32_t gifts) {
    Bag& bag = role.get<Bag>();
    const Value& award = awardOf(effect);
    int64_t price = award.i("gold") * int64_t{gifts};
    bool isBound = bag.vouchersFor(price) > 0;
    bag.spend(ingots, price);
    for (const ItemCount& item : contentOf(role, award))
        bag.give(item.cid, item.count * int64_t{gifts}, Came::Reward, 0, isBound);
}
const OnUse gift("gamegift", OnUse::always, openGifts, giftsThatFit);

}  // namespace items
