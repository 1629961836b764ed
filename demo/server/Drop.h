#pragma once
#include "gamedata/ItemRecord.h"
#include "Thing.h"

namespace demo {

// The data of an item on the ground. They are in a base class, because the base class Thing refers to them and is
// created after it.
struct DropState {
    ToolFalls record;
    ItemRecord item;
    bool isForAll = false;  // all who have fought may take it. Items that a player has dropped belong to nobody
};

// An item on the ground. In the first seconds only its owner and his team may pick it up.
class Drop : DropState, public Thing {
public:
    Drop(int64_t id, const ItemRecord& item, Cell cell, int64_t owner, int32_t ownedUntil);

    void enter(Role& viewer) const override;
    // Whether this player may pick up the item now.
    bool isFor(Role& role) const;
    bool isOwn(const Role& role) const { return record.owner == role.record.id; }

    using DropState::isForAll;
    using DropState::item;
};

constexpr int64_t forAll = -1;  // the owner of items that all fighters may take
// Puts items on the ground around a cell: the loot of a monster, or items that a player throws away. Ids below 100 are
// money. An `owner` of 0 means nobody.
void dropItems(Scene& scene, Cell cell, const std::vector<ItemRecord>& items, int64_t owner = 0);
// Drops the loot of a monster for the player who has killed it. The table "drop" has the chances.
void dropLoot(const Monster& monster, int64_t killer);
// Gives the player his items on the ground when he leaves a scene to which he can't return, such as a dungeon. The last
// player also gets the items that all fighters may take.
void takeAlong(Role& role, Scene& scene);
// Creates the record of an item for dropItems().
inline ItemRecord dropped(int32_t cid, int32_t count = 1) {
    ItemRecord item;
    item.cid = cid;
    item.counts = count;
    return item;
}

}  // namespace demo
