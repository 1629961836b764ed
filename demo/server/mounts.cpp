// What is trained through tiers: mounts and wings. The best luck has who trains on.
#include "Bag.h"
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
#include "Wardrobe.h"
#include "world/notices/messages.h"

namespace demo {

namespace mounts {

enum Part : int32_t { Wings = 14, Mount = 52, firstGear = 63, lastGear = 70 };
enum Refusal { notReady = -2222 };
constexpr int32_t mountGoal = 10030, wingGoal = 10014;

struct Blessing {
    static constexpr const char* saved = "blessing";
    int32_t mount = 0, wings = 0;
    int32_t day = 0;
};

int32_t worn(Role& role, int32_t part) {
    const ItemRecord* item = role.get<Bag>().worn(part);
    return item ? item->cid : 0;
}

// The tier behind this one, as its row says or by its place in the table; 0 at the top.
int32_t nextOf(const char* levels, int32_t id) {
    int32_t next = 0;
    for (const Value::Field& field : table(levels).fields())
        if (int32_t other = field.key.i(); other > id && (!next || other < next)) next = other;
    return next;
}

// One step. True when it was more than usual.
bool train(Role& role, const char* levels, const char* full, int32_t id, int32_t& blessing) {
    constexpr int32_t least = 3;
    constexpr double more = .15;
    const Value& row = table(levels)[id];
    int32_t next = nextOf(levels, id);
    if (!id || row.isNull() || !next) throw Refused{notReady};
    useUp(role, row.i("item_id"), row.i("item_num"));
    bool isMore = chance() < more;
    blessing += (least + static_cast<int32_t>(chance() * 5)) * (isMore ? 3 : 1);
    if (blessing >= row.i(full)) {
        blessing = 0;
        role.get<Bag>().grow(next);
    }
    return isMore;
}

// Some tiers keep it until the end of the day only.
Blessing& blessingOf(Role& role) {
    Blessing& blessing = role.get<Blessing>();
    if (!role.server.updateDay(blessing.day)) return blessing;
    if (table("mounts")[worn(role, Mount)].i("clear")) blessing.mount = 0;
    if (table("wing_level")[worn(role, Wings)].i("clear")) blessing.wings = 0;
    return blessing;
}

void activate(Role& role, int32_t cid) {
    role.get<Bag>().grow(cid);
    role.send(mountActivated, cid);
}
const OnGoal firstMount(mountGoal, activate), firstWings(wingGoal, activate);

const OnCommand mount(askMounts, [](Role& role) {
    int32_t own = worn(role, Mount);
    MountState state{role.record.mountsid > 0, own, blessingOf(role).mount, {}};
    for (int32_t part = firstGear; part <= lastGear; ++part)
        if (int32_t gear = worn(role, part)) state.gear.push_back({table("item")[gear].i("type"), gear});
    return state;
});

const OnCommand getOnOrOff(mountOrDismount, [](Role& role) {
    if (!worn(role, Mount)) throw Refused{notReady};
    ride(role, !role.record.mountsid);
});

const OnCommand trainMount(raiseMount, [](Role& role) {
    int32_t& blessing = blessingOf(role).mount;
    train(role, "mounts", "lucky", worn(role, Mount), blessing);
    return MountTrained{worn(role, Mount), blessing};
});

// Gear of the mount, by its id in the catalogue.
const OnCommand wearGear(wearMountGear, [](Role& role, int32_t cid, int32_t takesOff) {
    Bag& bag = role.get<Bag>();
    int32_t part = table("item")[cid].i("part");
    int32_t need = table("fight_sundry")[34][part].i();
    if (takesOff) return bag.takeOff(SequenceUtil::getBodySeq(part));
    if (table("item")[worn(role, Mount)].i("equip_lvl") < need) throw Refused{notReady};
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
        if (item.cid == cid) return bag.wear(item.seq);
    throw Refused{notReady};
});

// Which tier somebody has reached.
int32_t tierOf(const char* levels, int32_t id) {
    int32_t tier = 0;
    for (const Value::Field& field : table(levels).fields()) tier += id && field.key.i() <= id;
    return tier;
}
const OnRanking bestWings(4, [](Role& role) { return tierOf("wing_level", worn(role, Wings)); });
const OnRanking bestMounts(11, [](Role& role) { return tierOf("mounts", worn(role, Mount)); });

const OnCommand wings(askWings, [](Role& role) { return blessingOf(role).wings; });
const OnCommand trainWings(raiseWings, [](Role& role) {
    int32_t& blessing = blessingOf(role).wings;
    bool isMore = train(role, "wing_level", "show_lucky", worn(role, Wings), blessing);
    return WingTrained{worn(role, Wings), blessing, isMore};
});

const OnStrength wingSkill([](Role& role) -> const Value& {
    const Value& row = table("wing_level")[worn(role, Wings)];
    return table("skill_prop")[row.i("kill_id")][row.i("kill_level") - 1]["property"];
});

// What gear adds to the mount itself.
const OnProperty betterMount([](Role& role) {
    int32_t more = 0;
    for (int32_t part = firstGear; part <= lastGear; ++part) more += table("item")[worn(role, part)].i("base_rate");
    return MoreUtil::times(table("item")[worn(role, Mount)]["property"], more / 100.);
});

// Nobody fights on a mount, nor gathers.
const OnDeed getsOff([](Role& role, Deed deed, int32_t what, int32_t) {
    if (deed == Deed::Asked && (what == beginBlow.id || what == beginGathering.id) && role.record.mountsid)
        ride(role, false);
});

}  // namespace mounts

}  // namespace demo
