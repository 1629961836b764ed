#include "Infusion.h"
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/character/holyspirit/events.h"
#include "features/character/holyspirit/messages.h"
#include "features/character/infusion/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "screens/texts.h"

namespace infusion {

using namespace demo;

constexpr int32_t notUsable = 18068, infusedStone = 25, highest = 6;
constexpr int32_t container = SequenceUtil::sZhenbao, places = 11;

bool isStone(int32_t cid) { return table("item")[cid].i("type") == infusedStone; }
bool isInBag(int32_t seq) { return SequenceUtil::GetType(seq) == SequenceUtil::sBag; }
int32_t qualityOf(const ItemRecord& stone) { return table("item")[stone.cid].i("color"); }
const Value& costOf(const ItemRecord& stone) { return table("zhuling")["info"][qualityOf(stone)]; }

// The entries lie in numbers of the record that stones have no other use for: so they go wherever the stone goes.
struct Entries {
    static constexpr int32_t step = 10000;
    static std::vector<Washed> of(const ItemRecord& stone) {
        std::vector<Washed> all;
        for (int32_t packed : {stone.exp_qiu, stone.exp_ci, stone.exp_vipci})
            if (packed) all.push_back({packed / step, packed % step});
        return all;
    }
    static void put(ItemRecord& stone, size_t place, const Washed& entry) {
        int32_t* const packed[] = {&stone.exp_qiu, &stone.exp_ci, &stone.exp_vipci};
        *packed[place] = entry.part * step + entry.value;
    }
};

void fill(ItemRecord& stone) {
    if (!isStone(stone.cid)) return;
    const Value& kinds = table("zhuling")["entries"];
    auto chosen = pickSome(kinds.size(), static_cast<size_t>(costOf(stone).i("entries")));
    int32_t steps = qualityOf(stone) - 2;
    for (size_t i = 0; i < chosen.size(); ++i) {
        const Value& kind = kinds[chosen[i]];
        int32_t value = std::uniform_int_distribution(kind.i("least") * steps, kind.i("most") * steps)(lots());
        Entries::put(stone, i, {kind.i("part"), value});
    }
}
const OnMade newStone(fill);

const OnTold told(tellInfused);

// Those in older accounts' files may have none.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    Bag& bag = role.get<Bag>();
    for (int32_t from : {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang, SequenceUtil::sZhenbao})
        for (ItemRecord stone : bag.list(from).items)
            if (isStone(stone.cid) && Entries::of(stone).empty()) {
                fill(stone);
                bag.change(stone);
            }
});

const ItemRecord& stoneAt(Role& role, int32_t seq) {
    const ItemRecord& stone = role.get<Bag>().at(seq);
    if (!isStone(stone.cid)) throw Refused{notUsable};
    return stone;
}
void pay(Role& role, const Value& cost, const char* amount) {
    role.get<Bag>().spend(cost.i("sub_item"), cost.i(amount));
}

const OnCommand inlay(Events::s_zhulingxq, [](Role& role, int32_t place, const OwnSlot& slot) {
    Bag& bag = role.get<Bag>();
    int32_t seq = usualSlot(role, slot);
    ItemRecord stone = stoneAt(role, seq);
    bool isFilled = any(bag.list(container).items, [=](auto& item) { return item.seq == container + place; });
    if (place < 1 || place > places || isFilled || !isInBag(seq)) throw Refused{notUsable};
    pay(role, costOf(stone), "up_num");
    bag.take(seq, 1, Went::Silent);
    stone.seq = container + place;
    bag.change(stone);
    return stone.cid;
});

const OnCommand takeOut(takeOutInfusion, [](Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    ItemRecord stone = stoneAt(role, seq);
    if (SequenceUtil::GetType(seq) != container) throw Refused{notUsable};
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    pay(role, costOf(stone), "down_num");
    bag.take(seq, 1, Went::Silent);
    bag.give(stone, Came::Silent);
});

// Two of a quality may make a better one.
const OnCommand compose(composeInfusion, [](Role& role, const OwnSlot& slot, const OwnSlot& second) {
    Bag& bag = role.get<Bag>();
    int32_t seq = usualSlot(role, slot), other = usualSlot(role, second);
    int32_t quality = qualityOf(stoneAt(role, seq)), otherOne = qualityOf(stoneAt(role, other));
    if (seq == other || !isInBag(seq) || !isInBag(other)) throw Refused{notUsable};
    pay(role, table("zhuling")["info"][3], "hc_num");
    bag.take(seq, 1, Went::Merged);
    bag.take(other, 1, Went::Merged);
    bool isBetter = quality == otherOne && quality < highest && pick(2) == 0;
    ItemRecord made{.seq = seq, .cid = table("zhuling")["info"][std::max(quality, otherOne) + isBetter].i("stone")};
    fill(made);
    bag.change(made);
    role.send(newInfusion, Infused{{{seq, Entries::of(made)}}, made.cid, 1});
});

// The stone that gives the entry is gone when it succeeds.
const OnCommand transfer(transferInfusion, [](Role& role, const EntryTransfer& wanted) {
    Bag& bag = role.get<Bag>();
    int32_t seq = usualSlot(role, wanted.seq);
    ItemRecord target = stoneAt(role, usualSlot(role, wanted.targetSeq));
    auto given = Entries::of(stoneAt(role, seq)), there = Entries::of(target);
    auto from = static_cast<size_t>(wanted.entry), to = static_cast<size_t>(wanted.targetEntry);
    if (!isInBag(seq) || !isInBag(target.seq)) throw Refused{notUsable};
    if (seq == target.seq || from >= given.size() || to >= there.size()) throw Refused{notUsable};
    for (size_t i = 0; i < there.size(); ++i)
        if (i != to && there[i].part == given[from].part) throw Refused{notUsable};
    const Value& cost = table("zhuling")["info"][3];
    if (wanted.charms < 1) throw Refused{Texts::itemIsMissing};
    bag.spend({{cost.i("zy_item"), wanted.charms}, {cost.i("sub_item"), cost.i("zy_num")}});
    bool succeeds = pick(100) < wanted.charms * cost.i("zy_rate");
    if (succeeds) {
        Entries::put(target, to, given[from]);
        bag.take(seq, 1, Went::Merged);
        bag.change(target);
    }
    return int32_t{succeeds};
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const ItemRecord& stone : other.get<Bag>().list(container).items)
        seen.infused.push_back({stone.seq, Entries::of(stone)});
});

const OnProperty property([](Role& role) {
    std::vector<Value> sum;
    for (const ItemRecord& stone : role.get<Bag>().list(container).items)
        for (const Washed& entry : Entries::of(stone)) {
            auto part = static_cast<size_t>(entry.part);
            sum.resize(std::max(sum.size(), part + 1), 0);
            sum[part] = sum[part].d() + entry.value;
        }
    return Value(sum);
});

}  // namespace infusion

void demo::tellInfused(Role& role, const std::vector<ItemRecord>& items) {
    Infused infused;
    for (const ItemRecord& item : items)
        if (infusion::isStone(item.cid)) infused.slots.push_back({item.seq, infusion::Entries::of(item)});
    if (!infused.slots.empty()) role.send(newInfusion, infused);
}
