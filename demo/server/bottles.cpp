// Bottles and pearls that store experience (经验珠): they fill up while their owner kills monsters, and give him all of
// it when he uses them.
#include "Bag.h"
#include "Deeds.h"
#include "features/welfare/bottles/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUses.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace bottles {

using namespace demo;

enum Refusal { notFull = 101222, privilegeTooLow = -3610, notNeeded = -1494 };
// How the player uses a bottle. Privileged gives 50 % more than Plain, and Paid 100 % more. Both need a privilege.
enum Mode : int32_t { Plain = 1, Privileged, Paid = 5 };
constexpr int32_t gainPerKill = 40;

// How often the player has used bottles today.
struct Bottles {
    static constexpr const char* saved = "bottles";
    int32_t day = 0;
    std::map<int32_t, int32_t> uses;  // by the group of the bottles
    std::map<int32_t, int32_t> paid;  // only uses in the mode Paid, by the kind of the bottles
};
Bottles& bottlesOf(Role& role) {
    auto& bottles = role.get<Bottles>();
    if (role.server.updateDay(bottles.day)) {
        bottles.uses.clear();
        bottles.paid.clear();
    }
    return bottles;
}

int32_t kindOf(int32_t cid) { return table("item")[cid].i("type"); }
bool isBottle(int32_t cid) { return ItemUses::isBottle(cid); }
// Bottles of one group share the number of uses per day. Those for levels are counted by item, the others by kind.
int32_t groupOf(int32_t cid) { return kindOf(cid) == ItemUses::ZhiShen ? cid : kindOf(cid); }
int32_t capacityOf(int32_t cid) { return table("item")[cid].i("item_copper"); }

// The record of a bottle contains how often the player has used its group and its kind today.
const OnRecord addUses([](Role& role, ItemRecord& item) {
    if (!isBottle(item.cid)) return;
    Bottles& bottles = bottlesOf(role);
    item.exp_ci = bottles.uses[groupOf(item.cid)];
    item.exp_vipci = bottles.paid[kindOf(item.cid)];
});

// A killed monster fills one bottle of each kind.
const OnDeed fill([](Role& role, Deed deed, int32_t, int32_t count) {
    if (deed != Deed::Killed) return;
    auto& bag = role.get<Bag>();
    std::vector<int32_t> filledKinds;
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items) {
        int32_t kind = kindOf(item.cid), capacity = capacityOf(item.cid);
        bool isFull = item.exp_qiu >= capacity;
        if (!isBottle(item.cid) || isFull || std::ranges::count(filledKinds, kind)) continue;
        filledKinds.push_back(kind);
        bag.fill(item.seq, std::min(item.exp_qiu + gainPerKill * count, capacity));
    }
});

// Refuses players without the privilege for the mode. In the mode Paid, uses beyond the free ones of the day cost
// ingots.
void payFor(Role& role, Bottles& bottles, Mode mode, int32_t kind) {
    int32_t privilege = role.record.tequanLvl, neededPrivilege = 0;
    if (mode == Privileged) neededPrivilege = 1;
    if (mode == Paid) neededPrivilege = 5;
    if (privilege < neededPrivilege) throw Refused{privilegeTooLow};
    if (mode != Paid) return;
    const char* column = kind == ItemUses::Inner ? "vip_month" : "vip_item";
    constexpr int32_t priceRow = 5;
    int32_t freeUses = table("VIP")[column][privilege - 1].i("jingyanyu_gold");
    int32_t price = table("fight_sundry")[priceRow][1].i();
    if (bottles.paid[kind] >= freeUses) role.get<Bag>().spendIngots(price);
    ++bottles.paid[kind];
}

// How much experience a level-up pill gives: as much as lies between the player's level and the next one. So he reaches
// the next level and keeps the experience that he has collected for it. A pill is made for levels up to a certain one,
// and gives less to players above it.
int64_t pillExp(Role& role, const Value& effect) {
    bool isAboveLastLevel = hasReached(role, effect.i("last"));
    int32_t percent = isAboveLastLevel ? effect.i("percent") : 100;
    return neededBeyond(role.record.lvl) * percent / 100;
}
const OnUse pill(
    "up_level", [](Role& role, const Value& effect) { return int64_t{pillExp(role, effect) > 0}; },
    [](Role& role, const Value& effect, int32_t) { gainExp(role, pillExp(role, effect)); });

// The amount that a full bottle gives in this mode.
int64_t amountOf(const Value& effect, int32_t mode) {
    int64_t amount = effect.i("value");
    if (mode == Paid) return amount * 2;
    if (mode == Privileged) return amount * 3 / 2;
    return amount;
}

// The name of the effect that a bottle has: it gives inner energy (内功) or experience. A bottle without an amount
// gives a whole level. These effects are those of other items, which have registered them in OnUse.
const char* effectNameOf(int32_t kind, int64_t amount) {
    if (kind == ItemUses::Inner) return "neigong";
    return amount ? "add_exp" : "up_level";
}

// Refuses a bottle that isn't full or has another kind than the client says. Also refuses if the player can't use any
// more bottles of this group today.
void checkUsable(Bottles& bottles, const ItemRecord& bottle, int32_t kind) {
    bool isWanted = isBottle(bottle.cid) && kindOf(bottle.cid) == kind;
    if (!isWanted || bottle.exp_qiu < capacityOf(bottle.cid)) throw Refused{notFull};
    int32_t usesPerDay = ItemUses::mostToday(*bottle.make());
    if (bottles.uses[groupOf(bottle.cid)] >= usesPerDay) throw Refused{Texts::noneLeft};
}

// Uses up a full bottle, which gives the player experience, inner energy or a whole level. `mode` decides how much he
// gets, and whether he needs a privilege or has to pay for it.
const OnCommand use(useBottle, [](Role& role, const OwnSlot& slot, int32_t mode, int32_t kind) {
    auto& bottles = bottlesOf(role);
    auto& bag = role.get<Bag>();
    const ItemRecord bottle = bag.at(usualSlot(role, slot));
    checkUsable(bottles, bottle, kind);

    // There are pills with the same effects, so the bottle is used like such a pill, with the amount for this mode. A
    // bottle without an amount gives a whole level.
    const Value& ownEffect = table("prop")[bottle.cid]["effect"];
    int64_t amount = amountOf(ownEffect, mode);
    const Value effect = amount ? Value::object({{"value", amount}}) : ownEffect;
    const Use& pillUse = *OnUse::find(effectNameOf(kind, amount));
    if (!pillUse.helps(role, effect)) throw Refused{notNeeded};
    payFor(role, bottles, static_cast<Mode>(mode), kind);
    bag.take(bottle.seq, 1, Went::Used);
    ++bottles.uses[groupOf(bottle.cid)];
    pillUse.does(role, effect, 1);
});

}  // namespace bottles
