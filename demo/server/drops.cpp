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

constexpr int32_t ownedFor = 30;      // seconds
constexpr int64_t liesFor = 120'000;  // milliseconds
constexpr int32_t gone = -1403, outOfReach = -2313, others = -2301;

// With a cell between two things their names can be read. Nor does one fall before somebody's feet, who would have it
// at once.
bool isLandingFree(const Scene& scene, Cell cell) {
    return scene.isOpen(cell) && scene.near<Drop>(cell, 1).empty() && scene.near<Player>(cell, 0).empty();
}

// The free cell that is nearest.
Cell placeNear(const Scene& scene, Cell cell) {
    for (int distance = 0; distance < 9; ++distance)
        for (int x = -distance; x <= distance; ++x)
            for (int y = -distance; y <= distance; ++y)
                if (std::max(std::abs(x), std::abs(y)) == distance && isLandingFree(scene, {cell.x + x, cell.y + y}))
                    return {cell.x + x, cell.y + y};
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

bool Drop::isFor(Role& role) const {
    auto team = Team::of(role);
    return !record.owner || record.owner == role.record.id || role.server.seconds() > record.time ||
           (team && has(team->members, record.owner));
}

void dropItems(Scene& scene, Cell cell, const std::vector<ItemRecord>& items, int64_t owner) {
    for (const ItemRecord& item : items) {
        Server& server = scene.server;
        Drop& drop = scene.add<Drop>(server.newId(), item, drops::placeNear(scene, cell), owner,
                                     server.seconds() + drops::ownedFor);
        server.after(drops::liesFor, drop, vanish);
    }
}

// For a while bosses of some kinds leave twice as much.
static int32_t timesOf(const Monster& monster, const Maybe<Role>& killer) {
    constexpr int32_t type = ActivityVO::DoubleBosses;
    int32_t kind = table("robot")[monster.record.cid].i("kill_type");
    if (!kind || !killer || runningOperationOf(*killer, type).isNull()) return 1;
    auto kinds = table("backstage_award_info")[type][0]["sub_item"].items();
    return std::ranges::any_of(kinds, [&](const Value& doubled) { return doubled.i() == kind; }) ? 2 : 1;
}

void dropLoot(const Monster& monster, int64_t killer) {
    std::vector<ItemRecord> fallen;
    auto role = monster.scene->server.accounts.findRole(killer);
    int32_t times = timesOf(monster, role);
    auto isOfUse = [&](const Value& one) { return !role || one.i("from") <= role->record.lvl; };
    for (const Value& one : table("drop")[monster.record.cid]["items"].items())
        if (isOfUse(one) && chance() * 100 < static_cast<float>(one.i("chance")))
            fallen.push_back(dropped(one.i("item"), one.i("num", 1) * times));
    noteDrops(monster, killer, fallen);
    constexpr int32_t ofAll = 1;  // a kind of bosses
    if (!fallen.empty())
        dropItems(*monster.scene, monster.cell(), fallen, monster.row.i("boss") == ofAll ? forAll : killer);
}

void takeAlong(Role& role, Scene& scene) {
    bool isLast = !any(scene.things, [&](const auto& thing) {
        auto* other = thing->template as<Player>();
        return other && &other->role != &role;
    });
    for (const auto& thing : std::vector(scene.things))
        if (auto* drop = thing->as<Drop>(); drop && (drop->isOwn(role) || (isLast && drop->isForAll))) {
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
    if (!drop->isFor(role)) throw Refused{others};
    const ItemRecord item = drop->item;
    role.get<Bag>().pack(item, Came::Picked);
    player.scene->leave(*drop);
    did(role, Deed::Picked, item.cid);
});

// Tomorrow nothing lies there any more.
const OnEnd leftBehind([](Role& role) {
    auto scene = staysAway(role) ? nullptr : role.server.world.scene(role.record.sceneId);
    if (scene) takeAlong(role, *scene);
});

const OnCommand throwAway(throwAwayItem, [](Role& role, OwnSlot slot) {
    int32_t seq = usualSlot(role, slot);
    checkSecondPassword(role);
    Bag& bag = role.get<Bag>();
    const ItemRecord item = bag.at(seq);
    if (SequenceUtil::GetType(seq) != SequenceUtil::sBag) throw Refused{gone};
    bag.take(seq, item.counts, Went::Dropped);
    Player& player = role.get<Player>();
    if (player.scene && !item.bind) dropItems(*player.scene, player.cell(), {item});
});

}  // namespace drops

}  // namespace demo
