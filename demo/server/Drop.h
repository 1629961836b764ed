#pragma once
#include "gamedata/ItemRecord.h"
#include "Thing.h"

namespace demo {

struct DropState {
    ToolFalls record;
    ItemRecord item;
    bool isForAll = false;  // who fought; what somebody has thrown away is for nobody
};

// An item on the ground. At first it is there for one role alone.
class Drop : DropState, public Thing {
public:
    Drop(int64_t id, const ItemRecord& item, Cell cell, int64_t owner, int32_t ownedUntil);

    void enter(Role& viewer) const override;
    bool isFor(Role& role) const;  // the first seconds are for him who won it, and for his team

    bool isOwn(const Role& role) const { return record.owner == role.record.id; }

    using DropState::isForAll;
    using DropState::item;
};

constexpr int64_t forAll = -1;  // in place of an owner
// Lets things fall around a cell: what a monster had, or what a player throws away. Ids below 100 are money.
void dropItems(Scene& scene, Cell cell, const std::vector<ItemRecord>& items, int64_t owner = 0);
// What a monster leaves to whoever killed it, by chance; table drop.
void dropLoot(const Monster& monster, int64_t killer);
// Nobody may come back for what lies in a place that ends with his visit, or whose gate is shut by then: what he has
// won there comes along, and with the last one also what was for all.
void takeAlong(Role& role, Scene& scene);
inline ItemRecord dropped(int32_t cid, int32_t count = 1) {
    ItemRecord item;
    item.cid = cid;
    item.counts = count;
    return item;
}

}  // namespace demo
