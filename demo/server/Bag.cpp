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

constexpr int32_t noItem = -1403, tooLow = -1305, wrongClass = -1329, wrongGender = -1332, onlyForMain = -1330,
                  onlyOne = 100511, alreadyClaimed = -3602, outfitOwned = 215331;
constexpr int32_t most = 999;  // in a slot

bool isWorn(int32_t seq) { return SequenceUtil::isBodySeq(seq); }
// What lies elsewhere is worn, or set into something, and has a command of its own to come out.
bool isPacked(int32_t container) {
    constexpr int32_t bags[] = {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang,
                                SequenceUtil::YuanBag};
    return has(bags, container);
}
bool isMoney(int32_t cid) { return cid < 100; }
// What he reads who has too little of it.
int32_t lacking(int32_t cid) {
    constexpr int32_t coins = -1410, otherMoney = -1400;
    switch (cid) {
        case 1:
        case 2: return Texts::tooPoor;
        case 0:
        case 3:
        case 4: return coins;
        default: return isMoney(cid) ? otherMoney : Texts::itemIsMissing;
    }
}
const Value& rowOf(int32_t cid) { return table("item")[cid]; }
bool isEquipment(int32_t cid) {
    int32_t kind = ItemConst::getItemtype(cid);
    return kind == ItemConst::EQUIP || kind == ItemConst::MOUNTS;
}
// No two of these are alike.
bool isSingle(int32_t cid) {
    constexpr int32_t infusedStone = 25;
    return isEquipment(cid) || rowOf(cid).i("type") == infusedStone || ItemUses::isBottle(cid);
}
bool stacks(const ItemRecord& a, const ItemRecord& b) {
    return a.cid == b.cid && a.bind == b.bind && !isSingle(a.cid) && !a.exp_qiu && !b.exp_qiu;
}
// Nothing is known of it but how many there are of what.
bool isNew(const ItemRecord& item) {
    return stateOf(item) == stateOf({.seq = item.seq, .cid = item.cid, .counts = item.counts, .bind = item.bind});
}
bool isSpirit(int32_t cid) { return Spirits::isPart(rowOf(cid).i("part")); }
int32_t homeOf(int32_t cid) { return isSpirit(cid) ? SequenceUtil::YuanBag : SequenceUtil::sBag; }
// Spirits begin with a level and a star.
ItemRecord begun(ItemRecord item) {
    if (isSpirit(item.cid)) {
        item.lucky = std::max(item.lucky, 1);
        item.reglvl = std::max(item.reglvl, 1);
    }
    return item;
}
ItemRecord fresh(int32_t seq, int32_t cid, int32_t counts = 1) {
    ItemRecord item;
    item.seq = seq;
    item.cid = cid;
    item.counts = counts;
    item.bind = rowOf(cid).i("bind");
    for (auto make : OnMade::all()) make(item);
    return begun(item);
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

// The record has but a part of the money.
static const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<Bag>().tellMoney();
});

// One that was prolonged says itself how long it keeps.
int32_t keepsUntil(const ItemRecord& item) {
    int32_t keeps = item.never ? item.never : bag::rowOf(item.cid).i("last_time");
    return keeps && item.exp_qiu ? item.exp_qiu + keeps : INT32_MAX;
}

static constexpr int32_t apart = 30000;  // the client's numbers in the siege, and the usual ones
static bool isOfHome(int32_t seq) {
    return SequenceUtil::GetType(seq) == SequenceUtil::sBag || SequenceUtil::isBodySeq(seq);
}
static int32_t inSiege(int32_t told) { return std::max(told, apart) - apart; }
bool isOutOfReach(const Role& role, int32_t told) {
    return isOfHome(role.record.sceneId == Map_SangShi ? told : inSiege(told));
}
int32_t usualSlot(const Role& role, OwnSlot slot) {
    if (isOutOfReach(role, slot.told)) throw Refused{bag::noItem};
    return isOfHome(inSiege(slot.told)) ? inSiege(slot.told) : slot.told;
}
int32_t toldSlot(const Role& role, int32_t seq) {
    return isOfHome(seq) && role.record.sceneId == Map_SangShi ? seq + apart : seq;
}

// Gear needs wings or a mount that are good enough to carry it.
static void mustBeCarried(const Bag& bag, int32_t part) {
    constexpr int32_t mount = 52, noWings = 102080, poorWings = -3604, noMount = 215474, poorMount = -3607;
    bool isOfWings = EqConst::isWingPart(part);
    if (!isOfWings && !EqConst::isMaJuPart(part)) return;
    const ItemRecord* worn = bag.worn(isOfWings ? int32_t{EqConst::WING} : mount);
    if (!worn) throw Refused{isOfWings ? noWings : noMount};
    if (bag::rowOf(worn->cid).i("equip_lvl") < table("fight_sundry")[34][part].i())
        throw Refused{isOfWings ? poorWings : poorMount};
}

// A new character wears something simple and carries what one needs on the first day.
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
        case 1: return &role_.record.yb;
        case 2: return &boundIngots;
        case 0:
        case 3:
        case 4: return &role_.record.gift;
        case 16: return &points;
        default: return nullptr;
    }
}

// Points go another way than money.
void Bag::tellMoney(int64_t earned) {
    ++changes_;
    role_.send(valuesChanged, role_.record.id, int32_t{6}, earned, static_cast<int32_t>(points));
    role_.send(purseChanged, OwnMoney{role_.record.yb, boundIngots, money, role_.record.gift});
}

void Bag::reward(const Value& items, const Value& counts, Came how, bool isBound) {
    int64_t place = 0;
    for (const Value& item : items.items()) give(item.i(), counts[place++].i(1), how, 0, isBound);
}

void Bag::give(int32_t cid, int64_t count, Came how, int32_t container, bool isBound) {
    if (!add(cid, count, how, container, isBound) && !bag::rowOf(cid).isNull())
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
void Bag::spend(const std::vector<ItemCount>& all) {
    for (const ItemCount& one : all) mustHave(one.cid, one.count);
    for (const ItemCount& one : all) spend(one.cid, one.count);
}
void Bag::mustHave(int32_t cid, int64_t wanted) const {
    if (wanted < 0 || count(cid) < wanted) throw Refused{bag::lacking(cid)};
}

// Money lies nowhere, and some finds its place beside others of its kind.
bool Bag::hasRoomFor(const Value& items, const Value& counts, int64_t times, bool isBound) const {
    std::map<int32_t, int64_t> things;
    std::map<int32_t, int32_t> needed;
    int64_t place = 0;
    for (const Value& item : items.items()) things[item.i()] += counts[place++].i(1) * times;
    for (auto [cid, count] : things) {
        if (bag::isMoney(cid) || bag::rowOf(cid).isNull()) continue;
        int32_t home = bag::homeOf(cid);
        needed[home] += slotsFor({.cid = cid, .bind = isBound || bag::rowOf(cid).b("bind")}, count, home);
    }
    return std::ranges::all_of(needed, [this](auto& home) { return hasRoom(home.second, home.first); });
}
void Bag::checkRoom(const Value& items, const Value& counts) const {
    if (!hasRoomFor(items, counts)) throw Refused{Texts::bagFull};
}

bool Bag::add(int32_t cid, int64_t count, Came how, int32_t container, bool isBound) {
    if (count <= 0) return true;
    if (bag::isMoney(cid)) {
        auto other = OnGain::find(cid);
        if (int64_t* amount = purse(cid)) {
            *amount += count;
            tellMoney(amount == &points ? count : 0);
        } else if (other) (*other)(role_, count);
        // It lies nowhere, but a reward is told as a whole.
        if (how == Came::Reward || how == Came::Prize)
            role_.send(gotItems, ItemsCame{how, {{bag::fresh(0, cid), static_cast<int32_t>(count)}}});
        return true;
    }
    if (bag::rowOf(cid).isNull()) return false;
    if (!container) container = bag::homeOf(cid);
    ItemRecord wanted = bag::fresh(0, cid);
    if (isBound) wanted.bind = 1;
    if (!hasRoom(slotsFor(wanted, count, container), container)) return false;
    for (auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == container && bag::stacks(item, wanted) && item.counts < bag::most && count) {
            auto more = static_cast<int32_t>(std::min<int64_t>(count, bag::most - item.counts));
            item.counts += more;
            count -= more;
            came(item, more, how);
        }
    while (count > 0) {
        auto some = bag::isSingle(cid) ? 1 : static_cast<int32_t>(std::min<int64_t>(count, bag::most));
        count -= some;
        ItemRecord item = bag::fresh(freeSlot(container), cid, some);
        item.bind = wanted.bind;
        store(item, some, how);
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
    constexpr int32_t ingots = 1;
    if (count < 0 || role_.record.yb < count) throw Refused{bag::lacking(ingots)};
    if (!count) return;
    role_.record.yb -= count;
    tellMoney();
    if (how == Went::HandedIn) return;  // others have them now
    did(role_, Deed::Spent, ingots, static_cast<int32_t>(count));
}

bool Bag::remove(int32_t cid, int64_t wanted, Went how) {
    if (wanted < 0 || count(cid) < wanted) return false;
    if (!wanted) return true;
    if (cid == 1) {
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
    std::vector<int32_t> places;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == SequenceUtil::sBag && item.cid == cid) places.push_back(seq);
    std::ranges::reverse(places);
    std::ranges::stable_sort(places, {}, [this](int32_t seq) { return ItemUtil::turnOf(*at(seq).make()); });
    for (int32_t seq : places) {
        if (wanted <= 0) break;
        auto some = static_cast<int32_t>(std::min<int64_t>(wanted, at(seq).counts));
        wanted -= some;
        take(seq, some, how);
    }
    return true;
}

int64_t Bag::count(int32_t cid) const {
    if (bag::isMoney(cid)) {
        const int64_t* amount = const_cast<Bag*>(this)->purse(cid);
        return (amount ? *amount : 0) + (cid == 1 ? count(ItemConst::YBjuan) : 0);
    }
    int64_t sum = 0;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == SequenceUtil::sBag && item.cid == cid) sum += item.counts;
    return sum;
}

bool Bag::hasRoom(int32_t slots, int32_t container) const {
    for (int32_t seq = container + 1; slots > 0 && seq <= container + capacity(container); ++seq)
        slots -= !slots_.contains(seq);
    return slots <= 0;
}
int32_t Bag::slotsFor(const ItemRecord& thing, int64_t count, int32_t container) const {
    int64_t pile = bag::isSingle(thing.cid) ? 1 : bag::most;
    for (const auto& [seq, item] : slots_)
        if (SequenceUtil::GetType(seq) == container && bag::stacks(item, thing)) count -= pile - item.counts;
    return static_cast<int32_t>(std::clamp<int64_t>((count + pile - 1) / pile, 0, INT32_MAX));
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
    constexpr int32_t parts = 100;  // of each class; a client may name any number
    return part > 0 && part < parts ? inSlot(placeOf(part)) : nullptr;
}

int32_t Bag::placeOf(int32_t part, int32_t job) const {
    const auto& classes = role_.record.funArr;
    auto set = std::ranges::find(classes, job ? job : role_.record.faction) - classes.begin();
    bool isOfClass = !EqConst::isBasePart(part) && set < std::ssize(classes);
    return SequenceUtil::getBodySeq(part) + (isOfClass ? 100 * static_cast<int32_t>(set) : 0);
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

// One that was emptied a moment ago comes last: what is on its way there means what has lain in it.
int32_t Bag::freeSlot(int32_t container) const {
    constexpr int64_t moment = 10'000;
    int32_t best = 0;
    int64_t bestSince = INT64_MAX;
    for (int32_t seq = container + 1; seq <= container + capacity(container); ++seq) {
        if (slots_.contains(seq)) continue;
        auto emptied = emptied_.find(seq);
        if (emptied == emptied_.end() || emptied->second + moment < role_.server.now()) return seq;
        if (emptied->second < bestSince) {
            best = seq;
            bestSince = emptied->second;
        }
    }
    return best ? best : throw Refused{Texts::bagFull};
}

void Bag::store(const ItemRecord& item, int32_t changed, Came how) {
    slots_[item.seq] = item;
    came(item, changed, how);
}
void Bag::came(ItemRecord item, int32_t changed, Came how) {
    ++changes_;
    for (auto fill : OnRecord::all()) fill(role_, item);
    ItemRecord told = item;
    told.seq = toldSlot(role_, item.seq);
    role_.send(gotItems, ItemsCame{how, {{told, changed}}});
    size_t held = slots_.size();
    for (auto tell : OnTold::all()) tell(role_, {item});
    for (auto run : OnHeld::all()) run(role_, item.cid);
    if (slots_.size() != held) Log::error("item", item.cid, "changes a bag that somebody may be going through");
}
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
    constexpr int32_t filled = 4;  // what the push valuesChanged is about
    ItemRecord bottle = at(seq);
    bottle.exp_qiu = amount;
    keep(bottle);
    role_.send(valuesChanged, role_.record.id, filled, int64_t{0}, toldSlot(role_, seq), amount, int32_t{0},
               bag::rowOf(bottle.cid).i("type"));
}

void Bag::move(int32_t seq, int32_t count, int32_t container) {
    ItemRecord moved = at(seq);
    if (container == SequenceUtil::sBag) container = bag::homeOf(moved.cid);
    int32_t from = SequenceUtil::GetType(seq);
    if (count <= 0 || count > moved.counts || !bag::isPacked(from) || from == container) throw Refused{bag::noItem};
    moved.counts = count;
    for (auto& [other, item] : slots_)
        if (SequenceUtil::GetType(other) == container && bag::stacks(item, moved) && item.counts + count <= bag::most) {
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

void Bag::swap(int32_t seq, int32_t other) {
    ItemRecord moved = at(seq);
    int32_t container = SequenceUtil::GetType(seq);
    bool isSlot =
        SequenceUtil::GetType(other) == container && other > container && other - container <= capacity(container);
    if (!isSlot || !bag::isPacked(container)) throw Refused{bag::noItem};
    const ItemRecord* there = find(other);
    if (there) {
        ItemRecord back = *there;
        back.seq = seq;
        change(back);
    } else take(seq, moved.counts, Went::Silent);
    moved.seq = other;
    change(moved);
}

// What is alike lies together, without gaps: equipment first, the best in front.
void Bag::sort(int32_t container) {
    if (!bag::isPacked(container)) throw Refused{bag::noItem};
    std::vector<ItemRecord> all;
    for (auto slot = slots_.begin(); slot != slots_.end();) {
        if (SequenceUtil::GetType(slot->first) != container) {
            ++slot;
            continue;
        }
        ItemRecord item = slot->second;
        slot = slots_.erase(slot);
        for (ItemRecord& other : all) {
            if (!bag::stacks(other, item)) continue;
            int32_t more = std::min(item.counts, bag::most - other.counts);
            other.counts += more;
            item.counts -= more;
        }
        if (item.counts > 0) all.push_back(item);
    }
    std::ranges::sort(all, {}, [](const ItemRecord& item) {
        return std::tuple(ItemConst::getItemtype(item.cid), -bag::rowOf(item.cid).i("color"), item.cid, -item.counts);
    });
    for (ItemRecord& item : all) {
        item.seq = ++container;
        keep(item);
    }
}

ContainerList Bag::list(int32_t container) const {
    ContainerList all{container, capacity(container), {}};
    bool isSet = SequenceUtil::isBodySeq(container);
    for (const auto& [seq, item] : slots_)
        if (isSet ? seq / 100 * 100 == container : SequenceUtil::GetType(seq) == container) all.items.push_back(item);
    constexpr int32_t withSlots[] = {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang};
    if (!std::ranges::count(withSlots, container)) all.length = 0;
    return all;
}

// Of two rings the weaker one makes room, and an empty place before both.
static double powerOf(const ItemRecord* worn, int32_t job) {
    auto piece = worn ? asEquip(worn->make()) : nullptr;
    return piece ? ItemUtil::strengthOf(*piece, job) : -1;
}

int32_t Bag::weakestOf(int32_t part, int32_t job) {
    int32_t place = placeOf(part, job);
    return place + (ItemUtil::isPair(part) && powerOf(find(place + 1), job) < powerOf(find(place), job));
}

// Which of his classes puts on such equipment, whoever he is now; 0 as long as he hasn't got that one.
static int32_t classFor(const PlayerRecord& record, const PropsVO& item) {
    size_t set = ItemUtil::setOf(item);
    return set < record.funArr.size() ? record.funArr[set] : 0;
}
bool isFor(const Role& role, int32_t cid) {
    PropsVO item(cid);
    return (!item.job || item.job == classFor(role.record, item)) && (!item.sex || item.sex == role.record.gender);
}

// The class that puts it on. What he has worn with one he may wear with it again, when he has fewer levels as well, or
// that class isn't his first any more. Where several may, it goes to the one who gains most, and else to the usual one.
int32_t Bag::wearerOf(const EquipVO& equip) {
    const PlayerRecord& record = role_.record;
    std::vector<int32_t> jobs = record.funArr;
    std::erase_if(jobs, [&](int32_t job) { return !has(valueIn(hasWorn_, job), equip.cid); });
    int32_t usual = classFor(record, equip);
    bool fits = usual && isFor(role_, equip.cid);
    if (fits && equip.uselvl <= record.lvl) jobs.insert(jobs.begin(), usual);
    bool wearsOther = !ItemUtil::setOf(equip) && equip.job != usual && has(record.funArr, equip.job);
    if (jobs.empty() && equip.sex && equip.sex != record.gender) throw Refused{bag::wrongGender};
    if (jobs.empty()) throw Refused{fits ? bag::tooLow : wearsOther ? bag::onlyForMain : bag::wrongClass};
    return std::ranges::min(jobs, {}, [&](int32_t job) { return powerOf(find(weakestOf(equip.part, job)), job); });
}
void Bag::cameOff(const ItemRecord& item) {
    auto set = static_cast<size_t>(item.seq - SequenceUtil::sBody) / 100;
    if (!bag::isWorn(item.seq) || set >= role_.record.funArr.size()) return;
    auto& kinds = hasWorn_[role_.record.funArr[set]];
    if (!has(kinds, item.cid)) kinds.push_back(item.cid);
}

// Of an outfit that keeps for a while a second one adds its time, and nothing is lost that was put into either.
void Bag::prolong(ItemRecord worn, const ItemRecord& by) {
    worn.never += std::max(keepsUntil(by) - role_.server.seconds(), 0);
    worn.reglvl = std::max(worn.reglvl, by.reglvl);
    take(by.seq, 1, Went::Used);
    change(worn);
}

void Bag::wear(int32_t seq) {
    ItemRecord item = at(seq);
    EquipVO equip(item.cid);
    if (!bag::isEquipment(item.cid) || !equip.part) throw Refused{bag::noItem};
    int32_t job = wearerOf(equip);
    mustBeCarried(*this, equip.part);
    int32_t place = weakestOf(equip.part, job);
    if (equip.part > 100) {  // into the wardrobe
        place = SequenceUtil::shizhuang + equip.part;
        item.reglvl = std::max(item.reglvl, valueIn(raised_, item.cid));
    }
    if (Spirits::isPart(equip.part)) place = SequenceUtil::YuanXQ + equip.part;
    const ItemRecord* before = find(place);
    bool isSpare = before && SequenceUtil::GetType(place) == SequenceUtil::shizhuang;
    if (isSpare && before->never) return prolong(*before, item);
    if (isSpare && item.reglvl <= before->reglvl) throw Refused{bag::outfitOwned};
    if (before) {
        cameOff(*before);
        ItemRecord back = *before;
        back.seq = seq;
        store(back, 1, Came::Silent);
    } else take(seq, 1, Went::Silent);
    item.seq = place;
    store(item, 1, Came::Silent);
    changeWorn();
}

void Bag::takeOff(int32_t seq) {
    ItemRecord item = at(seq);
    if (!bag::isWorn(seq)) throw Refused{bag::noItem};
    freeSlot(bag::homeOf(item.cid));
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
    dress();
    const PlayerRecord& look = role_.record;
    Player& figure = role_.get<Player>();
    const int32_t parts[] = {look.weapon, look.clothes, look.fashion, look.wings,    look.shield,
                             look.tejie2, look.zhenbao, look.hat,     look.qilinglvl};
    figure.tell(appearanceChanged, figure.id, int32_t{2}, parts);
    for (auto run : OnWear::all()) run(role_);
}

void Bag::swapSets() {
    constexpr int32_t ofClasses = 11;
    for (int32_t part = 1; part <= ofClasses; ++part) {
        int32_t first = SequenceUtil::sBody + part, second = SequenceUtil::sBody1 + part;
        std::vector<ItemRecord> worn;
        for (int32_t seq : {first, second})
            if (const ItemRecord* item = find(seq); item && !EqConst::isBasePart(part)) {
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
    auto look = [this](int32_t part) { return worn(part) ? worn(part)->cid : 0; };
    PlayerRecord& record = role_.record;
    record.weapon = look(1);
    record.clothes = look(2);
    record.fashion = look(13);
    record.wings = look(14);
    record.shield = look(24);
    record.hat = look(62);
    record.wings = table("wing_level")[record.wings].i("zssz", record.wings);
    for (auto cover : OnDress::all()) cover(role_);
}

std::vector<double> Bag::property() const {
    Value sum;
    for (const auto& [seq, item] : slots_)
        if (bag::isWorn(seq) && seq == placeOf(seq % 100)) MoreUtil::addPro(sum, EquipVO(item.cid).property);
    for (auto other : OnProperty::all()) MoreUtil::addPro(sum, other(role_));
    std::vector<double> all;
    for (const Value& number : sum.items()) all.push_back(number.d());
    return all;
}

}  // namespace demo
