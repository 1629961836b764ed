// Mounts (坐骑) and the wings of the player. Both are trained in the same way: each step adds to the luck, and full
// luck raises the mount or the wings to the next tier.
#include "Bag.h"
#include "base/lists.h"
#include "base/random.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "features/companions/mounts/messages.h"
#include "features/companions/wings/messages.h"
#include "features/items/bag/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "Goals.h"
#include "OnCommand.h"
#include "OnRanking.h"
#include "Scene.h"
#include "screens/texts.h"
#include "Wardrobe.h"
#include "world/notices/messages.h"

namespace demo {

namespace mounts {

enum Part : int32_t { Wings = 14, Mount = 52, firstGear = 63, lastGear = 70 };

struct Blessing {
    static constexpr const char* saved = "blessing";
    int32_t mount = 0, wings = 0;  // the luck of each
    int32_t day = 0;
};

// Returns the item that the player wears at this part; 0 for none.
int32_t wornAt(Role& role, int32_t part) {
    const ItemRecord* item = role.get<Bag>().worn(part);
    return item ? item->cid : 0;
}

// The tables "mounts" and "wing_level" have a row for each tier, with the item as its number. Returns the next higher
// tier; 0 if there is none.
int32_t nextTier(const char* tierTable, int32_t cid) {
    int32_t next = 0;
    for (const Value::Field& field : table(tierTable).fields()) {
        int32_t tier = field.key.i();
        if (tier > cid && (!next || tier < next)) next = tier;
    }
    return next;
}

// Pays for one step of training, and adds to `luck`. `fullLuck` is the column with the luck that the next tier needs.
// Returns whether this was a lucky step, which adds three times as much.
bool trainOnce(Role& role, const char* tierTable, const char* fullLuck, int32_t cid, int32_t& luck) {
    constexpr int32_t leastGain = 3, luckyFactor = 3;
    constexpr double luckySteps = .15;
    const Value& row = table(tierTable)[cid];
    int32_t next = nextTier(tierTable, cid);
    if (!cid || row.isNull() || !next) throw Refused{Texts::conditionsNotMet};
    useUp(role, row.i("item_id"), row.i("item_num"));
    bool isLucky = chance() < luckySteps;
    int32_t gain = leastGain + static_cast<int32_t>(chance() * 5);
    luck += isLucky ? gain * luckyFactor : gain;
    if (luck >= row.i(fullLuck)) {
        luck = 0;
        role.get<Bag>().grow(next);
    }
    return isLucky;
}

// Returns the luck of the mount and the wings. At the tiers with the column "clear" it is lost at midnight.
Blessing& blessingOf(Role& role) {
    Blessing& blessing = role.get<Blessing>();
    if (!role.server.updateDay(blessing.day)) return blessing;
    if (table("mounts")[wornAt(role, Mount)].i("clear")) blessing.mount = 0;
    if (table("wing_level")[wornAt(role, Wings)].i("clear")) blessing.wings = 0;
    return blessing;
}

// The player gets his first mount and his first wings as rewards of goals.
constexpr int32_t mountGoal = 10030, wingsGoal = 10014;
void activate(Role& role, int32_t cid) {
    role.get<Bag>().grow(cid);
    role.send(mountActivated, cid);
}
const OnGoal firstMount(mountGoal, activate), firstWings(wingsGoal, activate);

const OnCommand mount(askMounts, [](Role& role) {
    bool isRiding = role.record.mountsid > 0;
    MountState state{isRiding, wornAt(role, Mount), blessingOf(role).mount, {}};
    for (int32_t part = firstGear; part <= lastGear; ++part)
        if (int32_t gear = wornAt(role, part)) state.gear.push_back({table("item")[gear].i("type"), gear});
    return state;
});

const OnCommand getOnOrOff(mountOrDismount, [](Role& role) {
    if (!wornAt(role, Mount)) throw Refused{Texts::conditionsNotMet};
    ride(role, !role.record.mountsid);
});

const OnCommand trainMount(raiseMount, [](Role& role) {
    int32_t& luck = blessingOf(role).mount;
    trainOnce(role, "mounts", "lucky", wornAt(role, Mount), luck);
    return MountTrained{wornAt(role, Mount), luck};
});

// Puts gear on the mount or takes it off. The command names the item, not its slot. Better gear needs a better mount.
const OnCommand wearGear(wearMountGear, [](Role& role, int32_t cid, int32_t takesOff) {
    Bag& bag = role.get<Bag>();
    int32_t part = table("item")[cid].i("part");
    if (takesOff) {
        bag.takeOff(SequenceUtil::getBodySeq(part));
        return;
    }
    int32_t neededTier = table("fight_sundry")[34][part].i();
    if (table("item")[wornAt(role, Mount)].i("equip_lvl") < neededTier) throw Refused{Texts::conditionsNotMet};
    const auto items = bag.list(SequenceUtil::sBag).items;
    const ItemRecord* gear = findIn(items, cid, &ItemRecord::cid);
    if (!gear) throw Refused{Texts::conditionsNotMet};
    bag.wear(gear->seq);
});

// The rankings compare the tiers of wings and mounts. Returns 0 for a player without them, and 1 for the lowest tier.
int32_t tierOf(const char* tierTable, int32_t cid) {
    if (!cid) return 0;
    int32_t tier = 0;
    for (const Value::Field& field : table(tierTable).fields())
        if (field.key.i() <= cid) ++tier;
    return tier;
}
const OnRanking bestWings(4, [](Role& role) { return tierOf("wing_level", wornAt(role, Wings)); });
const OnRanking bestMounts(11, [](Role& role) { return tierOf("mounts", wornAt(role, Mount)); });

const OnCommand wings(askWings, [](Role& role) { return blessingOf(role).wings; });
const OnCommand trainWings(raiseWings, [](Role& role) {
    int32_t& luck = blessingOf(role).wings;
    bool isLucky = trainOnce(role, "wing_level", "show_lucky", wornAt(role, Wings), luck);
    return WingTrained{wornAt(role, Wings), luck, isLucky};
});

// Wings of higher tiers have a skill that makes the player stronger.
const OnStrength wingSkill([](Role& role) -> const Value& {
    const Value& row = table("wing_level")[wornAt(role, Wings)];
    return table("skill_prop")[row.i("kill_id")][row.i("kill_level") - 1]["property"];
});

// Each piece of gear raises the attributes of the mount by some per cent.
const OnProperty gearBonus([](Role& role) {
    int32_t percent = 0;
    for (int32_t part = firstGear; part <= lastGear; ++part)
        percent += table("item")[wornAt(role, part)].i("base_rate");
    return MoreUtil::times(table("item")[wornAt(role, Mount)]["property"], percent / 100.);
});

// A player who attacks or begins to gather gets off his mount.
const OnDeed getsOff([](Role& role, Deed deed, int32_t command, int32_t) {
    bool needsFeet = deed == Deed::Asked && (command == beginBlow.id || command == beginGathering.id);
    if (needsFeet && role.record.mountsid) ride(role, false);
});

}  // namespace mounts

}  // namespace demo
