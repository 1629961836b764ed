// Soul stones (魂石): the player inlays them into the parts of his equipment, where they add attributes, and upgrades
// them with other stones. Each part has seven sockets: one for each of the six kinds of stones, and a universal one for
// a stone of any kind.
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

constexpr int32_t itemIsMissing = -1403, levelTooLow = -1305;  // the texts of refusals
constexpr int32_t parts = 10;                                  // of the equipment
constexpr int32_t universalSocket = 7;  // the sockets 1 to 6 are each for the kind of stone with this number

void recountAttributes(Role& role) {
    for (auto run : OnWear::all()) run(role);
}

// The stone in a socket, or nothing if the socket is empty. `seq` is the number of the socket among all slots of items.
std::optional<ItemRecord> inlaid(Role& role, int32_t seq) {
    for (const ItemRecord& stone : role.get<Bag>().list(SequenceUtil::hunshi).items)
        if (stone.seq == seq) return stone;
    return {};
}
ItemRecord mustBeInlaid(Role& role, int32_t seq) {
    auto stone = inlaid(role, seq);
    if (!stone) throw Refused{itemIsMissing};
    return *stone;
}

// Inlays a stone from the bag into a socket of the equipment's part `part`. The client names the socket only if it is
// the universal one; otherwise the kind of the stone decides. The previous stone of the socket goes into the bag.
const OnCommand inlay(inlaySoulStone, [](Role& role, int32_t part, const OwnSlot& wanted, int32_t wantedSocket) {
    Bag& bag = role.get<Bag>();
    int32_t from = usualSlot(role, wanted);
    ItemRecord stone = bag.at(from);
    GemVO gem(stone.cid);
    bool isInBag = SequenceUtil::GetType(from) == SequenceUtil::sBag;
    int32_t kind = gem.part;
    bool isStone = ItemConst::isType(gem.cid, ItemConst::GEM) && kind > 0 && kind < universalSocket;
    bool isPart = part >= 1 && part <= parts;
    if (!isInBag || !isStone || !isPart) throw Refused{itemIsMissing};

    int32_t socket = wantedSocket == universalSocket ? universalSocket : kind;
    int32_t levelOfSocket = table("system_open")["zb_baoshi"]["open_realm"][socket - 1].i();
    if (!hasReached(role, gem.uselvl) || !hasReached(role, levelOfSocket)) throw Refused{levelTooLow};

    int32_t seq = SequenceUtil::hunshi + part * 10 + socket;
    auto previous = inlaid(role, seq);
    bool freesSlotOfBag = stone.counts <= 1;
    if (previous && !freesSlotOfBag && !bag.hasRoom()) throw Refused{Texts::bagFull};
    bag.take(from, 1, Went::Silent);
    if (previous) bag.give(previous->cid, 1, Came::Silent, 0, previous->bind);
    stone.seq = seq;
    stone.counts = 1;
    bag.change(stone);
    recountAttributes(role);
    return WornStone{seq, stone.cid};
});

// Chooses the stones of the bag that the player pays for upgrading a stone of the level `level`, as pairs of item and
// count. A stone is worth as much as `times` stones of the level below. So he pays `times - 1` stones of the same
// level, or lower ones of the same worth; the highest ones are used first. `levels` has a row for each level of this
// kind of stone.
std::vector<std::pair<int32_t, int64_t>> stonesFor(const Bag& bag, const Value& levels, int32_t level, int32_t times) {
    int64_t worth = 1;  // in stones of the first level
    for (int32_t below = 1; below < level; ++below) worth *= times;
    int64_t needed = (times - 1) * worth;
    std::vector<std::pair<int32_t, int64_t>> stones;
    for (; level > 0; --level) {
        int32_t cid = levels[level - 1].i("item_id");
        int64_t count = std::min(bag.count(cid), needed / worth);
        stones.emplace_back(cid, count);
        needed -= count * worth;
        worth /= times;
    }
    if (needed > 0) throw Refused{itemIsMissing};
    return stones;
}
// Upgrades an inlaid stone by one level. The player pays with stones of the same kind from his bag.
const OnCommand upgrade(Events::s_hunshiup, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    ItemRecord stone = mustBeInlaid(role, seq);
    GemVO gem(stone.cid);
    const Value& levels = table("xinshi")["comp"][gem.part];
    const Value& row = levels[gem.equip_lvl - 1];
    int32_t next = row.i("next_id"), times = row.i("sub_num");
    if (next <= 0) throw Refused{itemIsMissing};
    Bag& bag = role.get<Bag>();
    auto stones = stonesFor(bag, levels, gem.equip_lvl, times);
    for (auto [cid, count] : stones) bag.spend(cid, count);
    stone.cid = next;
    bag.change(stone);
    recountAttributes(role);
    return WornStone{seq, next};
});

const OnCommand remove(removeSoulStone, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    ItemRecord stone = mustBeInlaid(role, seq);
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    bag.take(seq, 1, Went::Silent);
    bag.give(stone.cid, 1, Came::Silent, 0, stone.bind);
    recountAttributes(role);
});

// The attributes of all inlaid stones, and further ones that the player gets for having enough stones of a level.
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
