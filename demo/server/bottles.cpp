// Bottles that fill up while their owner fights, and then bring all of it at once.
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

enum Refusal { notFull = 101222, tooLow = -3610, notNeeded = -1494 };
enum Mode : int32_t { Plain = 1, Privileged, Paid = 5 };
constexpr int32_t perKill = 40;

struct Bottles {
    static constexpr const char* saved = "bottles";
    int32_t day = 0;
    std::map<int32_t, int32_t> uses, paid;  // today, by the kind; those of levels by their id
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
int32_t groupOf(int32_t cid) { return kindOf(cid) == ItemUses::ZhiShen ? cid : kindOf(cid); }
int32_t capacityOf(int32_t cid) { return table("item")[cid].i("item_copper"); }

// Each of them says how often it was today.
const OnRecord counted([](Role& role, ItemRecord& item) {
    if (!isBottle(item.cid)) return;
    Bottles& bottles = bottlesOf(role);
    item.exp_ci = bottles.uses[groupOf(item.cid)];
    item.exp_vipci = bottles.paid[kindOf(item.cid)];
});

// One of each kind at a time.
const OnDeed fills([](Role& role, Deed deed, int32_t, int32_t count) {
    if (deed != Deed::Killed) return;
    auto& bag = role.get<Bag>();
    std::vector<int32_t> filled;
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items) {
        if (!isBottle(item.cid) || item.exp_qiu >= capacityOf(item.cid)) continue;
        if (std::ranges::count(filled, kindOf(item.cid))) continue;
        filled.push_back(kindOf(item.cid));
        bag.fill(item.seq, std::min(item.exp_qiu + perKill * count, capacityOf(item.cid)));
    }
});

void payFor(Role& role, Bottles& bottles, Mode mode, int32_t kind) {
    int32_t privilege = role.record.tequanLvl;
    if (privilege < (mode == Paid ? Paid : mode == Privileged ? 1 : 0)) throw Refused{tooLow};
    if (mode != Paid) return;
    const char* terms = kind == ItemUses::Inner ? "vip_month" : "vip_item";
    int32_t free = table("VIP")[terms][privilege - 1].i("jingyanyu_gold");
    if (bottles.paid[kind] >= free) role.get<Bag>().spendIngots(table("fight_sundry")[5][1].i());
    ++bottles.paid[kind];
}

// As much as a whole level takes, so he keeps what he has of it already. Beyond the last one for which it was made it
// is a part of that.
int64_t gainOf(Role& role, const Value& effect) {
    return neededBeyond(role.record.lvl) * (hasReached(role, effect.i("last")) ? effect.i("percent") : 100) / 100;
}
const OnUse pill(
    "up_level", [](Role& role, const Value& effect) { return int64_t{gainOf(role, effect) > 0}; },
    [](Role& role, const Value& effect, int32_t) { gainExp(role, gainOf(role, effect)); });

const OnCommand use(useBottle, [](Role& role, const OwnSlot& slot, int32_t mode, int32_t kind) {
    auto& bottles = bottlesOf(role);
    auto& bag = role.get<Bag>();
    const ItemRecord item = bag.at(usualSlot(role, slot));
    if (kindOf(item.cid) != kind || !isBottle(item.cid) || item.exp_qiu < capacityOf(item.cid)) throw Refused{notFull};
    if (bottles.uses[groupOf(item.cid)] >= ItemUses::mostToday(*item.make())) throw Refused{Texts::noneLeft};
    const Value& filled = table("prop")[item.cid]["effect"];
    int64_t gain = filled.i("value");
    gain = mode == Paid ? gain * 2 : mode == Privileged ? gain * 3 / 2 : gain;
    const Value effect = gain ? Value::object({{"value", gain}}) : filled;
    const Use& brings = *OnUse::find(kind == ItemUses::Inner ? "neigong" : gain ? "add_exp" : "up_level");
    if (!brings.helps(role, effect)) throw Refused{notNeeded};
    payFor(role, bottles, static_cast<Mode>(mode), kind);
    bag.take(item.seq, 1, Went::Used);
    ++bottles.uses[groupOf(item.cid)];
    brings.does(role, effect, 1);
});

}  // namespace bottles
