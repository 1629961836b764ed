// Infusion (注灵): stones with random attributes. The player inlays them at the places where he wears equipment, and
// makes new ones out of old ones.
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

constexpr int32_t notUsable = 18068, infusedStone = 25;
constexpr int32_t lowestQuality = 3, highestQuality = 6;
constexpr int32_t inlaidStones = SequenceUtil::sZhenbao, places = 11;  // the container, and its number of slots

bool isStone(int32_t cid) { return table("item")[cid].i("type") == infusedStone; }
bool isInBag(int32_t seq) { return SequenceUtil::GetType(seq) == SequenceUtil::sBag; }
int32_t qualityOf(const ItemRecord& stone) { return table("item")[stone.cid].i("color"); }
const Value& rowOfQuality(int32_t quality) { return table("zhuling")["info"][quality]; }
const Value& rowOf(const ItemRecord& stone) { return rowOfQuality(qualityOf(stone)); }

// A stone has up to three entries, each an attribute and its value. They are stored in three fields of the item's
// record that stones don't use otherwise, so that they stay with the stone when another player gets it.
struct Entries {
    static constexpr int32_t factor = 10000;  // a field contains attribute * factor + value
    static std::vector<Washed> of(const ItemRecord& stone) {
        std::vector<Washed> entries;
        for (int32_t packed : {stone.exp_qiu, stone.exp_ci, stone.exp_vipci})
            if (packed) entries.push_back({packed / factor, packed % factor});
        return entries;
    }
    static void put(ItemRecord& stone, size_t place, const Washed& entry) {
        int32_t* const packed[] = {&stone.exp_qiu, &stone.exp_ci, &stone.exp_vipci};
        *packed[place] = entry.part * factor + entry.value;
    }
};

// Gives a new stone its random entries. A stone of higher quality has more entries, and higher values in them.
void fill(ItemRecord& stone) {
    if (!isStone(stone.cid)) return;
    const Value& attributes = table("zhuling")["entries"];
    auto chosen = pickSome(attributes.size(), static_cast<size_t>(rowOf(stone).i("entries")));
    int32_t factor = qualityOf(stone) - lowestQuality + 1;
    for (size_t i = 0; i < chosen.size(); ++i) {
        const Value& attribute = attributes[chosen[i]];
        int32_t least = attribute.i("least") * factor, most = attribute.i("most") * factor;
        int32_t value = std::uniform_int_distribution(least, most)(lots());
        Entries::put(stone, i, {attribute.i("part"), value});
    }
}
const OnMade newStone(fill);

const OnTold told(tellInfused);

// Older files of accounts contain stones without entries. They are filled when their owner logs in.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    Bag& bag = role.get<Bag>();
    for (int32_t container :
         {SequenceUtil::sBag, SequenceUtil::sCangKu, SequenceUtil::sbaozang, SequenceUtil::sZhenbao})
        for (ItemRecord stone : bag.list(container).items) {
            if (!isStone(stone.cid) || !Entries::of(stone).empty()) continue;
            fill(stone);
            bag.change(stone);
        }
});

const ItemRecord& stoneAt(Role& role, int32_t seq) {
    const ItemRecord& stone = role.get<Bag>().at(seq);
    if (!isStone(stone.cid)) throw Refused{notUsable};
    return stone;
}
// `column` is the column of the table with the number of items that this kind of work costs.
void pay(Role& role, const Value& row, const char* column) { role.get<Bag>().spend(row.i("sub_item"), row.i(column)); }

// The player inlays a stone from his bag at a place without a stone.
const OnCommand inlay(Events::s_zhulingxq, [](Role& role, int32_t place, const OwnSlot& slot) {
    Bag& bag = role.get<Bag>();
    int32_t seq = usualSlot(role, slot);
    ItemRecord stone = stoneAt(role, seq);
    if (place < 1 || place > places) throw Refused{notUsable};
    int32_t target = inlaidStones + place;
    bool isTaken = any(bag.list(inlaidStones).items, [=](const ItemRecord& item) { return item.seq == target; });
    if (isTaken || !isInBag(seq)) throw Refused{notUsable};
    pay(role, rowOf(stone), "up_num");
    bag.take(seq, 1, Went::Silent);
    stone.seq = target;
    bag.change(stone);
    return stone.cid;
});

const OnCommand takeOut(takeOutInfusion, [](Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    ItemRecord stone = stoneAt(role, seq);
    if (SequenceUtil::GetType(seq) != inlaidStones) throw Refused{notUsable};
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    pay(role, rowOf(stone), "down_num");
    bag.take(seq, 1, Went::Silent);
    bag.give(stone, Came::Silent);
});

// The player makes a new stone out of two. It has the quality of the better one. Two stones of the same quality have a
// chance of one half to become a stone of the next quality.
const OnCommand compose(composeInfusion, [](Role& role, const OwnSlot& firstSlot, const OwnSlot& secondSlot) {
    Bag& bag = role.get<Bag>();
    int32_t first = usualSlot(role, firstSlot), second = usualSlot(role, secondSlot);
    int32_t firstQuality = qualityOf(stoneAt(role, first)), secondQuality = qualityOf(stoneAt(role, second));
    if (first == second || !isInBag(first) || !isInBag(second)) throw Refused{notUsable};
    pay(role, rowOfQuality(lowestQuality), "hc_num");
    bag.take(first, 1, Went::Merged);
    bag.take(second, 1, Went::Merged);
    int32_t quality = std::max(firstQuality, secondQuality);
    bool canRise = firstQuality == secondQuality && quality < highestQuality;
    if (canRise && pick(2) == 0) ++quality;
    ItemRecord newStone{.seq = first, .cid = rowOfQuality(quality).i("stone")};
    fill(newStone);
    bag.change(newStone);
    role.send(newInfusion, Infused{{{first, Entries::of(newStone)}}, newStone.cid, 1});
});

// A stone can't have two entries with the same attribute. `to` is the entry that will be replaced.
void checkNoDuplicate(const std::vector<Washed>& entries, size_t to, const Washed& newEntry) {
    for (size_t i = 0; i < entries.size(); ++i)
        if (i != to && entries[i].part == newEntry.part) throw Refused{notUsable};
}

// An entry of the source stone replaces an entry of the target stone. That may fail; each charm that the player adds
// makes a success more likely. After a success the source stone is gone. The answer is 1 for a success, otherwise 0.
const OnCommand transfer(transferInfusion, [](Role& role, const EntryTransfer& request) {
    Bag& bag = role.get<Bag>();
    int32_t source = usualSlot(role, request.seq);
    ItemRecord target = stoneAt(role, usualSlot(role, request.targetSeq));
    auto sourceEntries = Entries::of(stoneAt(role, source)), targetEntries = Entries::of(target);
    auto from = static_cast<size_t>(request.entry), to = static_cast<size_t>(request.targetEntry);
    if (!isInBag(source) || !isInBag(target.seq) || source == target.seq) throw Refused{notUsable};
    if (from >= sourceEntries.size() || to >= targetEntries.size()) throw Refused{notUsable};
    const Washed& entry = sourceEntries[from];
    checkNoDuplicate(targetEntries, to, entry);
    const Value& cost = rowOfQuality(lowestQuality);
    if (request.charms < 1) throw Refused{Texts::itemIsMissing};
    bag.spend({{cost.i("zy_item"), request.charms}, {cost.i("sub_item"), cost.i("zy_num")}});
    bool succeeds = pick(100) < request.charms * cost.i("zy_rate");
    if (succeeds) {
        Entries::put(target, to, entry);
        bag.take(source, 1, Went::Merged);
        bag.change(target);
    }
    return int32_t{succeeds};
});

// Other players who look at the player see his inlaid stones.
const OnLook look([](Role& other, LookedAt& seen) {
    for (const ItemRecord& stone : other.get<Bag>().list(inlaidStones).items)
        seen.infused.push_back({stone.seq, Entries::of(stone)});
});

// The sum of all inlaid stones, by the numbers of the attributes.
const OnProperty property([](Role& role) {
    std::vector<Value> sum;
    for (const ItemRecord& stone : role.get<Bag>().list(inlaidStones).items)
        for (const Washed& entry : Entries::of(stone)) {
            auto attribute = static_cast<size_t>(entry.part);
            sum.resize(std::max(sum.size(), attribute + 1), 0);
            sum[attribute] = sum[attribute].d() + entry.value;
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
