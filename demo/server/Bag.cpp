#include "Bag.h"

#include "base/lists.h"
#include "base/Log.h"
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/Spirits.h"
#include "gamedata/ZhanDouLi.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

namespace demo {

namespace bag {

// The texts for refused commands.
constexpr int32_t noItem = -1403, tooLow = -1305, wrongClass = -1329, wrongGender = -1332, onlyForMain = -1330,
                  onlyOne = 100511, alreadyClaimed = -3602, outfitOwned = 215331;
constexpr int32_t most = 999;            // items in a slot
constexpr int32_t lastPartOfBody = 100;  // the parts behind it are those of outfits and spirits
// Kinds of money, by their ids. 0 and 4 are coins as well.
enum Money : int32_t { OtherCoins = 0, Ingots = 1, BoundIngots = 2, Coins = 3, FreeCoins = 4, EquipmentPoints = 16 };

bool isWorn(int32_t seq) { return SequenceUtil::isBodySeq(seq); }
// Whether the player may move items in this container: the bag, the warehouse, the treasury and the bag of spirits.
// Items in other containers are worn or built into something, and are taken out by commands of their own.
bool isPacked(int32_t container) {
    constexpr int32_t containers[] = {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang,
                                      SequenceUtil::YuanBag};
    return has(containers, container);
}
bool isMoney(int32_t cid) { return cid < 100; }
// The text for a player who has too little of this item or money.
int32_t lacking(int32_t cid) {
    constexpr int32_t coins = -1410, otherMoney = -1400;
    switch (cid) {
        case Ingots:
        case BoundIngots: return Texts::tooPoor;
        case OtherCoins:
        case Coins:
        case FreeCoins: return coins;
        default: return isMoney(cid) ? otherMoney : Texts::itemIsMissing;
    }
}
const Value& rowOf(int32_t cid) { return table("item")[cid]; }
bool isEquipment(int32_t cid) {
    int32_t kind = ItemConst::getItemtype(cid);
    return kind == ItemConst::EQUIP || kind == ItemConst::MOUNTS;
}
// Whether each of these items takes a slot of its own, because they differ from each other.
bool isSingle(int32_t cid) {
    constexpr int32_t infusedStone = 25;
    return isEquipment(cid) || rowOf(cid).i("type") == infusedStone || ItemUses::isBottle(cid);
}
// Whether two items can lie in the same slot. `exp_qiu` is the content of a bottle, or the time when an item ends.
bool stacks(const ItemRecord& a, const ItemRecord& b) {
    bool isSameKind = a.cid == b.cid && a.bind == b.bind;
    return isSameKind && !isSingle(a.cid) && !a.exp_qiu && !b.exp_qiu;
}
// Whether the item has no improvements or other data of its own, so that it can be replaced by a newly created one.
bool isNew(const ItemRecord& item) {
    return stateOf(item) == stateOf({.seq = item.seq, .cid = item.cid, .counts = item.counts, .bind = item.bind});
}
bool isSpirit(int32_t cid) { return Spirits::isPart(rowOf(cid).i("part")); }
// The container into which new items of this kind are put.
int32_t homeOf(int32_t cid) { return isSpirit(cid) ? SequenceUtil::YuanBag : SequenceUtil::sBag; }
// Returns the item with level 1 and one star if it is a new spirit. Other items are returned unchanged.
ItemRecord begun(ItemRecord item) {
    if (isSpirit(item.cid)) {
        item.lucky = std::max(item.lucky, 1);
        item.reglvl = std::max(item.reglvl, 1);
    }
    return item;
}
// A newly created item.
ItemRecord fresh(int32_t seq, int32_t cid, int32_t counts = 1) {
    ItemRecord item;
    item.seq = seq;
    item.cid = cid;
    item.counts = counts;
    item.bind = rowOf(cid).i("bind");
    for (auto make : OnMade::all()) make(item);
    return begun(item);
}
// Adds the item to stacks of the list that have room, and the rest as a new stack.
void addToStacks(std::vector<ItemRecord>& list, ItemRecord item) {
    for (ItemRecord& stack : list) {
        if (!bag::stacks(stack, item)) continue;
        int32_t moved = std::min(item.counts, most - stack.counts);
        stack.counts += moved;
        item.counts -= moved;
    }
    if (item.counts > 0) list.push_back(item);
}

}  // namespace bag

void book(std::vector<int32_t>& had, int32_t what) {
    if (has(had, what)) throw Refused{bag::alreadyClaimed};
    had.push_back(what);
}
void book(int32_t& had, int32_t what) {
    if (had == what) throw Refused{bag::alreadyClaimed};
    had = what;
}

std::string stateOf(const ItemRecord& item) {
    Writer state;
    state(item);
    return state.bytes;
}

// Sends all money to a player who has entered the game. The record that his client gets before contains only a part of
// it.
static const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<Bag>().tellMoney();
});

// The table says how long an item of this kind lasts. `never` is its own time if it was prolonged, and `exp_qiu` the
// second in which the time has begun.
int32_t keepsUntil(const ItemRecord& item) {
    int32_t begins = item.exp_qiu;
    int32_t duration = item.never ? item.never : bag::rowOf(item.cid).i("last_time");
    return duration && begins ? begins + duration : INT32_MAX;
}

// In the zombies' siege the client adds this number to those of the slots.
static constexpr int32_t siegeOffset = 30000;
// Whether a slot belongs to the usual bag or to the usual equipment.
static bool isOfHome(int32_t seq) {
    return SequenceUtil::GetType(seq) == SequenceUtil::sBag || SequenceUtil::isBodySeq(seq);
}
static int32_t withoutOffset(int32_t told) { return std::max(told, siegeOffset) - siegeOffset; }
bool isOutOfReach(const Role& role, int32_t told) {
    bool isInSiege = role.record.sceneId == Map_SangShi;
    return isOfHome(isInSiege ? told : withoutOffset(told));
}
int32_t usualSlot(const Role& role, OwnSlot slot) {
    if (isOutOfReach(role, slot.told)) throw Refused{bag::noItem};
    int32_t seq = withoutOffset(slot.told);
    return isOfHome(seq) ? seq : slot.told;
}
int32_t toldSlot(const Role& role, int32_t seq) {
    return isOfHome(seq) && role.record.sceneId == Map_SangShi ? seq + siegeOffset : seq;
}

// Throws Refused{} if `part` is for feathers of the wings or gear of the mount, and the player's wings or mount are
// missing or have too low a grade.
static void mustBeCarried(const Bag& bag, int32_t part) {
    constexpr int32_t noWings = 102080, poorWings = -3604, noMount = 215474, poorMount = -3607;
    constexpr int32_t neededGrades = 34;  // the row with the grade for each part
    bool isFeather = EqConst::isWingPart(part);
    if (!isFeather && !EqConst::isMaJuPart(part)) return;
    const ItemRecord* carrier = bag.worn(isFeather ? EqConst::WING : EqConst::MOUNT);
    if (!carrier) throw Refused{isFeather ? noWings : noMount};
    if (bag::rowOf(carrier->cid).i("equip_lvl") < table("fight_sundry")[neededGrades][part].i())
        throw Refused{isFeather ? poorWings : poorMount};
}

// Gives a new character his first equipment and the first items in his bag, as the table "init" lists them.
Bag::Bag(Role& role) : role_(role) {
    const Value& begin = table("init")[1];
    for (const Value& worn : begin["worn"].items()) {
        int32_t seq = SequenceUtil::getBodySeq(bag::rowOf(worn.i()).i("part"));
        slots_[seq] = bag::fresh(seq, worn.i());
    }
    int32_t seq = SequenceUtil::sBag;
    for (const Value& packed : begin["packed"].items()) {
        ++seq;
        slots_[seq] = bag::fresh(seq, packed[0].i(), packed[1].i(1));
    }
}

int64_t* Bag::purse(int32_t cid) {
    switch (cid) {
        case bag::Ingots: return &role_.record.yb;
        case bag::BoundIngots: return &boundIngots;
        case bag::OtherCoins:
        case bag::Coins:
        case bag::FreeCoins: return &role_.record.gift;
        case bag::EquipmentPoints: return &points;
        default: return nullptr;
    }
}

// The points for equipment have a message of their own.
void Bag::tellMoney(int64_t earned) {
    constexpr int32_t pointsChanged = 6;
    ++changes_;
    role_.send(valuesChanged, role_.record.id, pointsChanged, earned, static_cast<int32_t>(points));
    role_.send(purseChanged, OwnMoney{role_.record.yb, boundIngots, money, role_.record.gift});
}

void Bag::reward(const Value& items, const Value& counts, Came how, bool isBound) {
    int64_t index = 0;
    for (const Value& item : items.items()) {
        give(item.i(), counts[index].i(1), how, 0, isBound);
        ++index;
    }
}

void Bag::give(int32_t cid, int64_t count, Came how, int32_t container, bool isBound) {
    bool isAdded = add(cid, count, how, container, isBound);
    bool exists = !bag::rowOf(cid).isNull();
    if (!isAdded && exists)
        role_.get<Mailbox>().keep({.cid = cid, .counts = static_cast<int32_t>(count), .bind = isBound});
}
void Bag::give(const ItemRecord& item, Came how) {
    if (!put(item, how)) role_.get<Mailbox>().keep(item);
}

void Bag::pack(int32_t cid, int64_t count, Came how, bool isBound) {
    if (!add(cid, count, how, 0, isBound)) throw Refused{Texts::bagFull};
}
void Bag::pack(const ItemRecord& item, Came how) {
    if (!put(item, how)) throw Refused{Texts::bagFull};
}

void Bag::spend(int32_t cid, int64_t count, Went how) {
    if (!remove(cid, count, how)) throw Refused{bag::lacking(cid)};
}
void Bag::spend(const std::vector<ItemCount>& price) {
    for (const ItemCount& part : price) mustHave(part.cid, part.count);
    for (const ItemCount& part : price) spend(part.cid, part.count);
}
void Bag::mustHave(int32_t cid, int64_t wanted) const {
    if (wanted < 0 || count(cid) < wanted) throw Refused{bag::lacking(cid)};
}

// Returns whether the bag has room for a reward. Money needs no slot, and items may fit into existing stacks. So this
// adds up the free slots that are needed in each container.
bool Bag::hasRoomFor(const Value& items, const Value& counts, int64_t times, bool isBound) const {
    std::map<int32_t, int64_t> countOf;
    int64_t index = 0;
    for (const Value& item : items.items()) {
        countOf[item.i()] += counts[index].i(1) * times;
        ++index;
    }
    std::map<int32_t, int32_t> slotsIn;  // by the container
    for (auto [cid, count] : countOf) {
        if (bag::isMoney(cid) || bag::rowOf(cid).isNull()) continue;
        int32_t container = bag::homeOf(cid);
        ItemRecord item{.cid = cid, .bind = isBound || bag::rowOf(cid).b("bind")};
        slotsIn[container] += slotsFor(item, count, container);
    }
    for (auto [container, slots] : slotsIn)
        if (!hasRoom(slots, container)) return false;
    return true;
}
void Bag::checkRoom(const Value& items, const Value& counts) const {
    if (!hasRoomFor(items, counts)) throw Refused{Texts::bagFull};
}

void Bag::gainMoney(int32_t cid, int64_t count, Came how) {
    if (int64_t* amount = purse(cid)) {
        *amount += count;
        tellMoney(amount == &points ? count : 0);
    } else if (auto gain = OnGain::find(cid)) (*gain)(role_, count);
    // Money has no slot, but the client lists it among the items of a reward.
    if (how == Came::Reward || how == Came::Prize)
        role_.send(gotItems, ItemsCame{how, {{bag::fresh(0, cid), static_cast<int32_t>(count)}}});
}

// Adds items or money. Returns false and changes nothing if there is no room. Items first fill up the existing stacks,
// and the rest gets free slots.
bool Bag::add(int32_t cid, int64_t count, Came how, int32_t container, bool isBound) {
    if (count <= 0) return true;
    if (bag::isMoney(cid)) {
        gainMoney(cid, count, how);
        return true;
    }
    if (bag::rowOf(cid).isNull()) return false;
    if (!container) container = bag::homeOf(cid);
    ItemRecord wanted = bag::fresh(0, cid);
    if (isBound) wanted.bind = 1;
    if (!hasRoom(slotsFor(wanted, count, container), container)) return false;
    for (auto& [seq, item] : slots_) {
        if (SequenceUtil::GetType(seq) != container || !bag::stacks(item, wanted)) continue;
        auto added = static_cast<int32_t>(std::min<int64_t>(count, bag::most - item.counts));
        if (added <= 0) continue;
        item.counts += added;
        count -= added;
        came(item, added, how);
    }
    while (count > 0) {
        auto stack = bag::isSingle(cid) ? 1 : static_cast<int32_t>(std::min<int64_t>(count, bag::most));
        count -= stack;
        ItemRecord item = bag::fresh(freeSlot(container), cid, stack);
        item.bind = wanted.bind;
        store(item, stack, how);
    }
    return true;
}

bool Bag::put(const ItemRecord& item, Came how) {
    if (bag::isMoney(item.cid) || bag::isNew(item)) return add(item.cid, item.counts, how, 0, item.bind);
    int32_t home = bag::homeOf(item.cid);
    if (!hasRoom(1, home)) return false;
    ItemRecord placed = bag::begun(item);
    placed.seq = freeSlot(home);
    store(placed, placed.counts, how);
    return true;
}

int64_t Bag::vouchersFor(int64_t ingots) const { return std::min(ingots, count(ItemConst::YBjuan)); }
void Bag::spendIngots(int64_t count, Went how) {
    if (count < 0 || role_.record.yb < count) throw Refused{bag::lacking(bag::Ingots)};
    if (!count) return;
    role_.record.yb -= count;
    tellMoney();
    if (how == Went::HandedIn) return;  // another player gets them, so they don't count as spent
    did(role_, Deed::Spent, bag::Ingots, static_cast<int32_t>(count));
}

// Takes items or money from the player. Returns false and changes nothing if he has too little. A price in ingots is
// first paid with vouchers.
bool Bag::remove(int32_t cid, int64_t wanted, Went how) {
    if (wanted < 0 || count(cid) < wanted) return false;
    if (!wanted) return true;
    if (cid == bag::Ingots) {
        int64_t vouchers = vouchersFor(wanted);
        spend(ItemConst::YBjuan, vouchers, how);
        spendIngots(wanted - vouchers, how);
        return true;
    }
    if (bag::isMoney(cid)) {
        if (int64_t* amount = purse(cid)) {
            *amount -= wanted;
            tellMoney(amount == &points ? -wanted : 0);
        }
        return true;
    }
    removeItems(cid, wanted, how);
    return true;
}

// Takes the items from the bag in the order that the client expects: bound ones first, improved ones last, and of equal
// ones those in the last slot first.
void Bag::removeItems(int32_t cid, int64_t count, Went how) {
    std::vector<int32_t> slots;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == SequenceUtil::sBag && item.cid == cid) slots.push_back(seq);
    std::ranges::reverse(slots);
    std::ranges::stable_sort(slots, {}, [this](int32_t seq) { return ItemUtil::turnOf(*at(seq).make()); });
    for (int32_t seq : slots) {
        if (count <= 0) break;
        auto taken = static_cast<int32_t>(std::min<int64_t>(count, at(seq).counts));
        count -= taken;
        take(seq, taken, how);
    }
}

int64_t Bag::count(int32_t cid) const {
    if (bag::isMoney(cid)) {
        const int64_t* amount = const_cast<Bag*>(this)->purse(cid);
        int64_t vouchers = cid == bag::Ingots ? count(ItemConst::YBjuan) : 0;
        return (amount ? *amount : 0) + vouchers;
    }
    int64_t sum = 0;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == SequenceUtil::sBag && item.cid == cid) sum += item.counts;
    return sum;
}

bool Bag::hasRoom(int32_t slots, int32_t container) const {
    int32_t freeSlots = 0;
    int32_t last = container + capacity(container);
    for (int32_t seq = container + 1; seq <= last; ++seq)
        if (!slots_.contains(seq)) ++freeSlots;
    return freeSlots >= slots;
}
int32_t Bag::slotsFor(const ItemRecord& thing, int64_t count, int32_t container) const {
    int64_t stack = bag::isSingle(thing.cid) ? 1 : bag::most;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == container && bag::stacks(item, thing)) count -= stack - item.counts;
    int64_t stacks = (count + stack - 1) / stack;
    return static_cast<int32_t>(std::clamp<int64_t>(stacks, 0, INT32_MAX));
}

ItemRecord* Bag::find(int32_t seq) {
    auto found = slots_.find(seq);
    return found == slots_.end() ? nullptr : &found->second;
}

const ItemRecord& Bag::at(int32_t seq) const {
    auto found = slots_.find(seq);
    if (found == slots_.end()) throw Refused{bag::noItem};
    return found->second;
}

const ItemRecord* Bag::worn(int32_t part) const {
    constexpr int32_t parts = 100;  // the highest number of a part. A client may send any number
    return part > 0 && part < parts ? inSlot(placeOf(part)) : nullptr;
}

int32_t Bag::placeOf(int32_t part, int32_t job) const {
    constexpr int32_t slotsOfClass = 100;
    const auto& classes = role_.record.funArr;
    auto classIndex = std::ranges::find(classes, job ? job : role_.record.faction) - classes.begin();
    bool isOfClass = !EqConst::isBasePart(part) && classIndex < std::ssize(classes);
    int32_t firstClassSlot = SequenceUtil::getBodySeq(part);
    return isOfClass ? firstClassSlot + slotsOfClass * static_cast<int32_t>(classIndex) : firstClassSlot;
}

int32_t Bag::capacity(int32_t container) const {
    const Value &begin = table("init")[1], &privileges = table("VIP");
    switch (container) {
        case SequenceUtil::sCangKu:
            return begin.i("storage_num") + privileges["vip_item"][role_.record.vip - 1].i("cangkugezi");
        case SequenceUtil::sbaozang: return treasuryLength;
        case SequenceUtil::YuanBag: return spiritsLength;
        default: return begin.i("pack_num") + privileges["vip_month"][role_.record.tequanLvl - 1].i("add_pack");
    }
}

// Returns a free slot, if possible one that wasn't emptied in the last ten seconds. A command that the client has sent
// before may still name the slot and mean the item that lay there. Throws Refused{} if the container is full.
int32_t Bag::freeSlot(int32_t container) const {
    constexpr int64_t moment = 10'000;
    int32_t longestFree = 0;
    int64_t freeSince = INT64_MAX;
    for (int32_t seq = container + 1; seq <= container + capacity(container); ++seq) {
        if (slots_.contains(seq)) continue;
        auto emptied = emptied_.find(seq);
        if (emptied == emptied_.end() || emptied->second + moment < role_.server.now()) return seq;
        if (emptied->second < freeSince) {
            longestFree = seq;
            freeSince = emptied->second;
        }
    }
    if (!longestFree) throw Refused{Texts::bagFull};
    return longestFree;
}

void Bag::store(const ItemRecord& item, int32_t changed, Came how) {
    slots_[item.seq] = item;
    came(item, changed, how);
}
// Sends an item that is new or has changed to the client, and calls all functions that are registered for it.
void Bag::came(ItemRecord item, int32_t changed, Came how) {
    ++changes_;
    for (auto fill : OnRecord::all()) fill(role_, item);
    ItemRecord sent = item;
    sent.seq = toldSlot(role_, item.seq);
    role_.send(gotItems, ItemsCame{how, {{sent, changed}}});
    size_t slotsBefore = slots_.size();
    for (auto tell : OnTold::all()) tell(role_, {item});
    for (auto run : OnHeld::all()) run(role_, item.cid);
    if (slots_.size() != slotsBefore) Log::error("item", item.cid, "changes a bag that somebody may be going through");
}
// Tells the client that items are removed from a slot. They are still there while the registered functions run.
void Bag::went(int32_t seq, int32_t changed, Went how) {
    ++changes_;
    role_.send(lostItems, std::vector<WentItem>{{toldSlot(role_, seq), changed, how}});
    for (auto run : OnHeld::all()) run(role_, at(seq).cid);
}

void Bag::take(int32_t seq, int32_t count, Went how) {
    const ItemRecord& item = at(seq);
    if (count <= 0 || count > item.counts) throw Refused{bag::noItem};
    went(seq, count, how);
    if (count == item.counts) {
        slots_.erase(seq);
        emptied_[seq] = role_.server.now();
    } else find(seq)->counts -= count;
}

// Removes items from several slots. All slots are checked first, so that either all items are removed or none. A slot
// may be named twice, so its counts are added up.
std::vector<ItemRecord> Bag::take(const std::vector<SlotCount>& slots, Went how) {
    std::map<int32_t, int64_t> wanted;
    for (const SlotCount& slot : slots) {
        int32_t seq = usualSlot(role_, slot.id);
        if (slot.counts <= 0) throw Refused{bag::noItem};
        wanted[seq] += slot.counts;
        if (wanted[seq] > at(seq).counts) throw Refused{bag::noItem};
    }
    std::vector<ItemRecord> taken;
    for (auto [seq, count] : wanted) {
        taken.push_back(at(seq));
        taken.back().counts = static_cast<int32_t>(count);
        take(seq, taken.back().counts, how);
    }
    return taken;
}

void Bag::change(const ItemRecord& item) { store(item, 0, Came::Silent); }
void Bag::keep(const ItemRecord& item) {
    ++changes_;
    slots_[item.seq] = item;
}

void Bag::fill(int32_t seq, int32_t amount) {
    constexpr int32_t bottleChanged = 4;  // the kind of value in the message valuesChanged
    ItemRecord bottle = at(seq);
    bottle.exp_qiu = amount;
    keep(bottle);
    role_.send(valuesChanged, role_.record.id, bottleChanged, int64_t{0}, toldSlot(role_, seq), amount, int32_t{0},
               bag::rowOf(bottle.cid).i("type"));
}

// Adds the items to a stack in the other container if all of them fit there. Otherwise they get a free slot.
void Bag::move(int32_t seq, int32_t count, int32_t container) {
    ItemRecord moved = at(seq);
    if (container == SequenceUtil::sBag) container = bag::homeOf(moved.cid);
    int32_t from = SequenceUtil::GetType(seq);
    if (count <= 0 || count > moved.counts) throw Refused{bag::noItem};
    if (!bag::isPacked(from) || from == container) throw Refused{bag::noItem};
    moved.counts = count;
    for (auto& [other, item] : slots_) {
        bool isInContainer = SequenceUtil::GetType(other) == container;
        if (!isInContainer || !bag::stacks(item, moved) || item.counts + count > bag::most) continue;
        take(seq, count, Went::Silent);
        item.counts += count;
        return came(item, count, Came::Silent);
    }
    moved.seq = freeSlot(container);
    take(seq, count, Went::Silent);
    store(moved, count, Came::Silent);
}

void Bag::split(int32_t seq, int32_t count) {
    ItemRecord part = at(seq);
    if (part.counts < 2) throw Refused{bag::onlyOne};
    if (count <= 0 || count >= part.counts) throw Refused{bag::noItem};
    part.seq = freeSlot(SequenceUtil::GetType(seq));
    part.counts = count;
    take(seq, count, Went::Silent);
    store(part, count, Came::Silent);
}

// Exchanges the contents of two slots of the same container. The second slot may be empty.
void Bag::swap(int32_t seq, int32_t other) {
    ItemRecord moved = at(seq);
    int32_t container = SequenceUtil::GetType(seq);
    bool isInSameContainer =
        SequenceUtil::GetType(other) == container && other > container && other - container <= capacity(container);
    if (!isInSameContainer || !bag::isPacked(container)) throw Refused{bag::noItem};
    if (const ItemRecord* otherItem = find(other)) {
        ItemRecord back = *otherItem;
        back.seq = seq;
        change(back);
    } else take(seq, moved.counts, Went::Silent);
    moved.seq = other;
    change(moved);
}

// Sorts a container: merges stacks of the same item, then puts equipment first, the best quality in front, and leaves
// no gaps.
void Bag::sort(int32_t container) {
    if (!bag::isPacked(container)) throw Refused{bag::noItem};
    std::vector<ItemRecord> sorted;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == container) bag::addToStacks(sorted, item);
    std::erase_if(slots_, [&](const auto& slot) { return SequenceUtil::GetType(slot.first) == container; });
    std::ranges::sort(sorted, {}, [](const ItemRecord& item) {
        return std::tuple(ItemConst::getItemtype(item.cid), -bag::rowOf(item.cid).i("color"), item.cid, -item.counts);
    });
    int32_t seq = container;
    for (ItemRecord& item : sorted) {
        ++seq;
        item.seq = seq;
        keep(item);
    }
}

ContainerList Bag::list(int32_t container) const {
    ContainerList list{container, capacity(container), {}};
    bool isEquipment = SequenceUtil::isBodySeq(container);
    for (const auto& [seq, item] : slots_) {
        int32_t itsContainer = isEquipment ? seq / 100 * 100 : SequenceUtil::GetType(seq);
        if (itsContainer == container) list.items.push_back(item);
    }
    constexpr int32_t withLength[] = {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang};
    if (!has(withLength, container)) list.length = 0;
    return list;
}

// The strength of a worn piece of equipment for a class. It is -1 for an empty slot, which is therefore used first.
static double powerOf(const ItemRecord* worn, int32_t job) {
    auto piece = worn ? asEquip(worn->make()) : nullptr;
    return piece ? ItemUtil::strengthOf(*piece, job) : -1;
}

int32_t Bag::weakestOf(int32_t part, int32_t job) {
    int32_t first = placeOf(part, job), second = first + 1;
    bool isSecondWeaker = ItemUtil::isPair(part) && powerOf(find(second), job) < powerOf(find(first), job);
    return isSecondWeaker ? second : first;
}

// The player's class for which this equipment is made, also if he plays another one now. 0 if he hasn't got that class
// yet.
static int32_t classFor(const PlayerRecord& record, const PropsVO& item) {
    size_t classIndex = ItemUtil::setOf(item);
    return classIndex < record.funArr.size() ? record.funArr[classIndex] : 0;
}
bool isFor(const Role& role, int32_t cid) {
    PropsVO item(cid);
    bool isForClass = !item.job || item.job == classFor(role.record, item);
    bool isForGender = !item.sex || item.sex == role.record.gender;
    return isForClass && isForGender;
}

// Returns the player's class that puts the equipment on, or throws Refused{}. Equipment that the player has worn with a
// class before may be worn with it again, also if his level is too low now. If several classes can wear it, it goes to
// the class that gains most from it.
int32_t Bag::wearerOf(const EquipVO& equip) {
    const PlayerRecord& record = role_.record;
    std::vector<int32_t> jobs = record.funArr;
    std::erase_if(jobs, [&](int32_t job) { return !has(valueIn(hasWorn_, job), equip.cid); });
    int32_t usualClass = classFor(record, equip);
    bool isForPlayer = usualClass && isFor(role_, equip.cid);
    if (isForPlayer && equip.uselvl <= record.lvl) jobs.insert(jobs.begin(), usualClass);
    if (jobs.empty()) throw Refused{whyNobodyWears(equip)};
    return std::ranges::min(jobs, {}, [&](int32_t job) { return powerOf(find(weakestOf(equip.part, job)), job); });
}

// The text that tells why none of the player's classes can wear the equipment.
int32_t Bag::whyNobodyWears(const EquipVO& equip) const {
    const PlayerRecord& record = role_.record;
    int32_t usualClass = classFor(record, equip);
    if (equip.sex && equip.sex != record.gender) return bag::wrongGender;
    if (usualClass && isFor(role_, equip.cid)) return bag::tooLow;
    bool isForFirstClass = !ItemUtil::setOf(equip);
    bool hasClass = equip.job != usualClass && has(record.funArr, equip.job);
    return isForFirstClass && hasClass ? bag::onlyForMain : bag::wrongClass;
}

// Stores that the player has worn this equipment with the class of its slot.
void Bag::cameOff(const ItemRecord& item) {
    auto classIndex = static_cast<size_t>(item.seq - SequenceUtil::sBody) / 100;
    if (!bag::isWorn(item.seq) || classIndex >= role_.record.funArr.size()) return;
    auto& wornItems = hasWorn_[role_.record.funArr[classIndex]];
    if (!has(wornItems, item.cid)) wornItems.push_back(item.cid);
}

// Uses up a second outfit of the same kind, both of which only last for some time. Its time is added to that of the
// worn one, and the higher level of the two is kept.
void Bag::prolong(ItemRecord worn, const ItemRecord& second) {
    worn.never += std::max(keepsUntil(second) - role_.server.seconds(), 0);
    worn.reglvl = std::max(worn.reglvl, second.reglvl);
    take(second.seq, 1, Went::Used);
    change(worn);
}

// The slot in which a class wears equipment for this part. Outfits and equipment of spirits have containers of their
// own.
int32_t Bag::wearingSlot(int32_t part, int32_t job) {
    if (Spirits::isPart(part)) return SequenceUtil::YuanXQ + part;
    if (part > bag::lastPartOfBody) return SequenceUtil::shizhuang + part;
    return weakestOf(part, job);
}

// Puts on a piece of equipment from the bag. The player can own an outfit only once. A second one prolongs the first if
// its time is limited, and otherwise replaces it if its level is higher.
void Bag::wear(int32_t seq) {
    ItemRecord item = at(seq);
    EquipVO equip(item.cid);
    if (!bag::isEquipment(item.cid) || !equip.part) throw Refused{bag::noItem};
    int32_t job = wearerOf(equip);
    mustBeCarried(*this, equip.part);
    // A new outfit gets the level of an earlier one of its kind whose time is over.
    if (equip.part > bag::lastPartOfBody) item.reglvl = std::max(item.reglvl, valueIn(raised_, item.cid));
    int32_t place = wearingSlot(equip.part, job);
    const ItemRecord* wornBefore = find(place);
    bool ownsOutfit = wornBefore && SequenceUtil::GetType(place) == SequenceUtil::shizhuang;
    bool isTimeLimited = ownsOutfit && wornBefore->never;
    if (isTimeLimited) return prolong(*wornBefore, item);
    if (ownsOutfit && item.reglvl <= wornBefore->reglvl) throw Refused{bag::outfitOwned};
    putOn(item, place);
}

// Moves a piece of equipment from its slot to the slot in which it is worn. The piece that was worn there takes its
// place in the bag.
void Bag::putOn(ItemRecord item, int32_t place) {
    if (const ItemRecord* wornBefore = find(place)) {
        cameOff(*wornBefore);
        ItemRecord back = *wornBefore;
        back.seq = item.seq;
        store(back, 1, Came::Silent);
    } else take(item.seq, 1, Went::Silent);
    item.seq = place;
    store(item, 1, Came::Silent);
    changeWorn();
}

void Bag::takeOff(int32_t seq) {
    ItemRecord item = at(seq);
    if (!bag::isWorn(seq)) throw Refused{bag::noItem};
    freeSlot(bag::homeOf(item.cid));  // throws Refused{} if there is no room
    cameOff(item);
    take(seq, 1, Went::Silent);
    give(item, Came::Silent);
    changeWorn();
}

void Bag::end(int32_t seq) {
    const ItemRecord item = at(seq);
    if (item.reglvl) raised_[item.cid] = item.reglvl;
    take(seq, item.counts, Went::Silent);
    changeWorn();
}

void Bag::wearNew(int32_t cid, int32_t seq) {
    int32_t place = seq ? seq : placeOf(bag::rowOf(cid).i("part"));
    store(bag::fresh(place, cid), 1, Came::Silent);
    changeWorn();
}
void Bag::grow(int32_t cid) {
    keep(bag::fresh(placeOf(bag::rowOf(cid).i("part")), cid));
    changeWorn();
}

void Bag::changeWorn() {
    constexpr int32_t equipmentChanged = 2;  // the form of the message
    dress();
    const PlayerRecord& look = role_.record;
    Player& figure = role_.get<Player>();
    const int32_t parts[] = {look.weapon, look.clothes, look.fashion, look.wings,    look.shield,
                             look.tejie2, look.zhenbao, look.hat,     look.qilinglvl};
    figure.tell(appearanceChanged, figure.id, equipmentChanged, parts);
    for (auto run : OnWear::all()) run(role_);
}

// Exchanges the equipment that the player wears with his first and with his second class.
void Bag::swapSets() {
    constexpr int32_t lastPartOfClasses = 11;  // the parts behind it are common to all classes
    for (int32_t part = 1; part <= lastPartOfClasses; ++part) {
        if (EqConst::isBasePart(part)) continue;
        int32_t first = SequenceUtil::sBody + part, second = SequenceUtil::sBody1 + part;
        std::vector<ItemRecord> worn;
        for (int32_t seq : {first, second}) {
            const ItemRecord* item = find(seq);
            if (!item) continue;
            worn.push_back(*item);
            take(seq, 1, Went::Silent);
        }
        for (ItemRecord& item : worn) {
            item.seq = item.seq == first ? second : first;
            change(item);
        }
    }
    changeWorn();
}

void Bag::dress() {
    auto wornItem = [this](int32_t part) { return worn(part) ? worn(part)->cid : 0; };
    PlayerRecord& record = role_.record;
    record.weapon = wornItem(EqConst::WEAPON);
    record.clothes = wornItem(EqConst::CLOTHING);
    record.fashion = wornItem(EqConst::SHIZ);
    record.shield = wornItem(EqConst::HUDUN);
    record.hat = wornItem(EqConst::DOULI);
    int32_t wings = wornItem(EqConst::WING);
    record.wings = table("wing_level")[wings].i("zssz", wings);  // the look of wings of this level
    for (auto cover : OnDress::all()) cover(role_);
}

std::vector<double> Bag::property() const {
    Value sum;
    for (const auto& [seq, item] : slots_) {
        bool isOfPresentClass = seq == placeOf(seq % 100);
        if (bag::isWorn(seq) && isOfPresentClass) MoreUtil::addPro(sum, EquipVO(item.cid).property);
    }
    for (auto furtherAttributes : OnProperty::all()) MoreUtil::addPro(sum, furtherAttributes(role_));
    std::vector<double> attributes;
    for (const Value& number : sum.items()) attributes.push_back(number.d());
    return attributes;
}

}  // namespace demo
