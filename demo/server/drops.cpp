// Items on the ground: what monsters drop, and what players throw away and pick up.
#include "Bag.h"
#include "base/lists.h"
#include "base/random.h"
#include "Bosses.h"
#include "Deeds.h"
#include "Drop.h"
#include "Excursion.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"
#include "OnEnd.h"
#include "Operations.h"
#include "Scene.h"
#include "SecondPasswords.h"
#include "Server.h"
#include "Team.h"
#include "world/player/messages.h"
#include "world/replication/messages.h"

namespace demo {

namespace drops {

constexpr int32_t ownedSeconds = 30;   // how long only the owner and his team can pick an item up
constexpr int64_t lifetime = 120'000;  // milliseconds until it disappears
constexpr int32_t noSuchItem = -1403, outOfReach = -2313, ownedByOther = -2301;

// True if an item can be dropped on this cell. Items need a distance of one cell, so that the client has room for their
// names. They aren't dropped onto players, who would pick them up at once.
bool isLandingFree(const Scene& scene, Cell cell) {
    return scene.isOpen(cell) && scene.near<Drop>(cell, 1).empty() && scene.near<Player>(cell, 0).empty();
}

// Returns the nearest free cell, which is searched in squares of growing size around `cell`. If there is none within
// eight cells, the item lies on `cell` itself.
Cell placeNear(const Scene& scene, Cell cell) {
    constexpr int farthest = 8;
    for (int distance = 0; distance <= farthest; ++distance)
        for (int x = -distance; x <= distance; ++x)
            for (int y = -distance; y <= distance; ++y) {
                Cell place{cell.x + x, cell.y + y};
                bool isOnRing = std::max(std::abs(x), std::abs(y)) == distance;
                if (isOnRing && isLandingFree(scene, place)) return place;
            }
    return cell;
}

}  // namespace drops

Drop::Drop(int64_t id, const ItemRecord& item, Cell cell, int64_t owner, int32_t ownedUntil)
    : DropState{{id, static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y), item.cid, item.counts,
                 std::max<int64_t>(owner, 0), 0, owner > 0 ? ownedUntil : 0},
                item,
                owner == forAll},
      Thing(record) {}

void Drop::enter(Role& viewer) const { viewer.send(itemFell, record); }

// True if the player can pick the item up now. For some seconds only its owner and his team can.
bool Drop::isFor(Role& role) const {
    bool isReserved = record.owner && role.server.seconds() <= record.time;
    if (!isReserved || record.owner == role.record.id) return true;
    auto team = Team::of(role);
    return team && has(team->members, record.owner);
}

void dropItems(Scene& scene, Cell cell, const std::vector<ItemRecord>& items, int64_t owner) {
    for (const ItemRecord& item : items) {
        Server& server = scene.server;
        Drop& drop = scene.add<Drop>(server.newId(), item, drops::placeNear(scene, cell), owner,
                                     server.seconds() + drops::ownedSeconds);
        server.after(drops::lifetime, drop, vanish);
    }
}

// Returns 2 for bosses of a kind that drops twice as many items, as long as the activity for that runs.
static int32_t dropFactor(const Monster& monster, const Maybe<Role>& killer) {
    constexpr int32_t activity = ActivityVO::DoubleBosses;
    int32_t kind = table("robot")[monster.record.cid].i("kill_type");
    if (!kind || !killer || runningOperationOf(*killer, activity).isNull()) return 1;
    const Value& doubledKinds = table("backstage_award_info")[activity][0]["sub_item"];
    return any(doubledKinds.items(), [&](const Value& doubled) { return doubled.i() == kind; }) ? 2 : 1;
}

// Drops the items of a killed monster, each with its own probability. Some items need a certain level of the killer.
void dropLoot(const Monster& monster, int64_t killer) {
    constexpr int32_t bossForAll = 1;  // the kind of bosses whose items everybody can pick up
    std::vector<ItemRecord> loot;
    auto role = monster.scene->server.accounts.findRole(killer);
    int32_t factor = dropFactor(monster, role);
    for (const Value& item : table("drop")[monster.record.cid]["items"].items()) {
        bool isLevelReached = !role || role->record.lvl >= item.i("from");
        if (!isLevelReached) continue;
        bool falls = chance() * 100 < static_cast<float>(item.i("chance"));
        if (falls) loot.push_back(dropped(item.i("item"), item.i("num", 1) * factor));
    }
    noteDrops(monster, killer, loot);  // for the list of rare items in the window of the bosses
    if (loot.empty()) return;
    bool isForAll = monster.row.i("boss") == bossForAll;
    dropItems(*monster.scene, monster.cell(), loot, isForAll ? forAll : killer);
}

// Gives the player the items on the ground that belong to him. The last player in the scene also gets those that belong
// to everybody.
void takeAlong(Role& role, Scene& scene) {
    bool isAnyOtherThere = any(scene.things, [&](const auto& thing) {
        auto* player = thing->template as<Player>();
        return player && &player->role != &role;
    });
    for (const auto& thing : std::vector(scene.things)) {
        auto* drop = thing->as<Drop>();
        if (!drop) continue;
        bool isHis = drop->isOwn(role) || (drop->isForAll && !isAnyOtherThere);
        if (!isHis) continue;
        role.get<Bag>().give(drop->item, Came::Picked);
        scene.leave(*drop);
        did(role, Deed::Picked, drop->item.cid);
    }
}

namespace drops {

const OnCommand pick(pickUpItem, [](Role& role, int64_t id) {
    Player& player = role.get<Player>();
    auto drop = player.scene ? player.scene->find<Drop>(id) : nullptr;
    if (!drop || !Scene::isNear(player.cell(), drop->cell(), 1)) throw Refused{outOfReach};
    if (!drop->isFor(role)) throw Refused{ownedByOther};
    const ItemRecord item = drop->item;
    role.get<Bag>().pack(item, Came::Picked);
    player.scene->leave(*drop);
    did(role, Deed::Picked, item.cid);
});

// Items on the ground aren't saved. So the player gets his items when the server ends.
const OnEnd pickUpAtEnd([](Role& role) {
    if (staysAway(role)) return;
    auto scene = role.server.world.scene(role.record.sceneId);
    if (scene) takeAlong(role, *scene);
});

// Throws all pieces in a slot away. Bound items don't fall to the ground, but are destroyed.
const OnCommand throwAway(throwAwayItem, [](Role& role, OwnSlot slot) {
    int32_t seq = usualSlot(role, slot);  // the server's number of the slot
    checkSecondPassword(role);
    Bag& bag = role.get<Bag>();
    const ItemRecord item = bag.at(seq);
    if (SequenceUtil::GetType(seq) != SequenceUtil::sBag) throw Refused{noSuchItem};
    bag.take(seq, item.counts, Went::Dropped);
    Player& player = role.get<Player>();
    if (player.scene && !item.bind) dropItems(*player.scene, player.cell(), {item});
});

}  // namespace drops

}  // namespace demo
