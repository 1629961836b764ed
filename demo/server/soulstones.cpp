#include "Bag.h"
#include "Deeds.h"
#include "features/forge/soulstones/events.h"
#include "features/forge/soulstones/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemConst.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "screens/texts.h"

namespace soulstones {

using namespace demo;

constexpr int32_t noItem = -1403, tooFew = -1403, tooLow = -1305;
constexpr int32_t positions = 10, universal = 7;

void changed(Role& role) {
    for (auto run : OnWear::all()) run(role);
}

std::optional<ItemRecord> inlaid(Role& role, int32_t seq) {
    for (const ItemRecord& stone : role.get<Bag>().list(SequenceUtil::hunshi).items)
        if (stone.seq == seq) return stone;
    return {};
}
ItemRecord chosen(Role& role, int32_t seq) {
    auto stone = inlaid(role, seq);
    if (!stone) throw Refused{noItem};
    return *stone;
}

// The one that was there goes back into the bag.
const OnCommand inlay(inlaySoulStone, [](Role& role, int32_t position, const OwnSlot& wanted, int32_t slot) {
    Bag& bag = role.get<Bag>();
    int32_t from = usualSlot(role, wanted);
    ItemRecord stone = bag.at(from);
    GemVO gem(stone.cid);
    bool isStone = ItemConst::isType(gem.cid, ItemConst::GEM) && gem.part > 0 && gem.part < universal;
    if (SequenceUtil::GetType(from) != SequenceUtil::sBag || !isStone || position < 1 || position > positions)
        throw Refused{noItem};
    int32_t place = slot == universal ? universal : gem.part;
    int32_t opens = table("system_open")["zb_baoshi"]["open_realm"][place - 1].i();
    if (!hasReached(role, gem.uselvl) || !hasReached(role, opens)) throw Refused{tooLow};
    int32_t seq = SequenceUtil::hunshi + position * 10 + place;
    auto before = inlaid(role, seq);
    if (before && stone.counts > 1 && !bag.hasRoom()) throw Refused{Texts::bagFull};  // the last one makes room for it
    bag.take(from, 1, Went::Silent);
    if (before) bag.give(before->cid, 1, Came::Silent, 0, before->bind);
    stone.seq = seq;
    stone.counts = 1;
    bag.change(stone);
    changed(role);
    return WornStone{seq, stone.cid};
});

// Paid with stones of the same kind, the highest first. A stone is worth `times` of the level below.
const OnCommand upgrade(Events::s_hunshiup, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    ItemRecord stone = chosen(role, seq);
    GemVO gem(stone.cid);
    const Value &levels = table("xinshi")["comp"][gem.part], &own = levels[gem.equip_lvl - 1];
    int32_t next = own.i("next_id"), times = own.i("sub_num");
    if (next <= 0) throw Refused{noItem};
    int64_t worth = 1;
    for (int32_t level = 1; level < gem.equip_lvl; ++level) worth *= times;
    int64_t needed = (times - 1) * worth;
    Bag& bag = role.get<Bag>();
    std::vector<std::pair<int32_t, int64_t>> spent;
    for (int32_t level = gem.equip_lvl; level > 0; --level, worth /= times) {
        int32_t cid = levels[level - 1].i("item_id");
        int64_t some = std::min(bag.count(cid), needed / worth);
        spent.emplace_back(cid, some);
        needed -= some * worth;
    }
    if (needed > 0) throw Refused{tooFew};
    for (auto [cid, some] : spent) bag.spend(cid, some);
    stone.cid = next;
    bag.change(stone);
    changed(role);
    return WornStone{seq, next};
});

const OnCommand remove(removeSoulStone, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    ItemRecord stone = chosen(role, seq);
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    bag.take(seq, 1, Went::Silent);
    bag.give(stone.cid, 1, Came::Silent, 0, stone.bind);
    changed(role);
});

const OnProperty property([](Role& role) {
    Value sum;
    std::vector<int32_t> levels;
    for (const ItemRecord& record : role.get<Bag>().list(SequenceUtil::hunshi).items) {
        GemVO stone(record.cid);
        MoreUtil::addPro(sum, stone.property);
        levels.push_back(stone.equip_lvl);
    }
    MoreUtil::addPro(sum, LevelSuits::property(LevelSuits::Stones, levels));
    return sum;
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const ItemRecord& stone : other.get<Bag>().list(SequenceUtil::hunshi).items)
        seen.gems.push_back({stone.seq, stone.cid});
});

}  // namespace soulstones
