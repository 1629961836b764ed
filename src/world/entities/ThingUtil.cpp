/*
 * Looks up things in the scene held by the session's ThingSprite and answers yes-or-no questions
 * about them. The lookups return raw pointers that don't keep a thing alive. A second session
 * object remembers the ids of things refused for now: addNotPro fills it, canPro reads it, and the
 * search for the nearest plant skips what canPro rejects. The static objects at the end make part
 * of this available to scripts and to a hook.
 */
#include "world/entities/ThingUtil.h"

#include "base/lists.h"
#include "base/number.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "screens/hooks.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// The plants and corpses that the player can't gather at the moment.
struct RefusedThings : Owner {
    // Holds ids instead of pointers, so an entry can outlast its thing.
    LeftOut things;
    // Both events empty the whole list, however long an entry was meant to wait.
    RefusedThings() {
        addEvent(Events::mapChange, [this](int32_t) { things.clear(); });
        // Things may have been refused because the bag was full. Now there is more room in it.
        addEvent(Events::delete_bagitem, [this](int32_t) { things.clear(); });
    }
};

}  // namespace

// Effects are kept under T_EFFECT, so an effect with the same number isn't found here.
Thing* ThingUtil::getThingById(int64_t id) { return session<ThingSprite>().getThing({AnKind::T_THING, id}); }

// The cast turns both an unknown id and a thing that is no Animal into null.
Animal* ThingUtil::getAnimalById(int64_t id) { return dynamic_cast<Animal*>(getThingById(id)); }

std::vector<Thing*> ThingUtil::getThingsByKind(AnKind::Kind kind) {
    std::vector<Thing*> found;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        if (thing.data().kind == kind) found.push_back(&thing);
    });
    return found;
}

User* ThingUtil::getThingByName(std::string_view name) {
    // The static_cast relies on things of kind USER being User objects.
    for (Thing* user : getThingsByKind(AnKind::USER))
        if (user->data().nickname == name) return static_cast<User*>(user);
    return nullptr;
}

Animal* ThingUtil::getMonsterByCid(int32_t cid) {
    // Items have a cid too, from another table, so a match that is no Animal is passed over and
    // the search goes on.
    for (Thing* thing : session<ThingSprite>().thingList())
        if (thing->data().cid == cid)
            if (auto* animal = dynamic_cast<Animal*>(thing)) return animal;
    return nullptr;
}

// Finds the nearest plant that the player can gather. If he is in a safe zone, only plants in safe zones count,
// otherwise only those outside.
Thing* ThingUtil::getProBase(int32_t cid) {
    // The player's character must exist when this is called.
    const Cell ownCell = session<ThingSprite>().player()->pathPosition;
    const bool isPlayerSafe = MapUtil::issafety(ownCell);
    auto distance = [&](const Thing* thing) { return MapUtil::getPathDistance(ownCell, thing->pathPosition); };
    Thing* nearest = nullptr;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        if (thing->data().kind != AnKind::PRODUCE) continue;
        if (cid && thing->data().cid != cid) continue;
        bool isPlantSafe = MapUtil::issafety(thing->pathPosition);
        if (!canPro(thing->key.id) || isPlantSafe != isPlayerSafe) continue;
        // The strict comparison keeps the first of equally near plants: with distances 5, 3, 3 the
        // second one wins.
        if (!nearest || distance(thing) < distance(nearest)) nearest = thing;
    }
    return nearest;
}

void ThingUtil::addNotPro(int64_t id, LeftOut::HowLong wait) { session<RefusedThings>().things.add(id, wait); }

bool ThingUtil::canPro(int64_t id) { return !session<RefusedThings>().things.has(id); }

bool ThingUtil::OnlyshowName(const ThingData& data) {
    constexpr AnKind::Kind always[] = {AnKind::PET,       AnKind::NPC,  AnKind::TOOL,  AnKind::EXIT,
                                       AnKind::C_MONSTER, AnKind::DART, AnKind::SHIBEI};
    // Kinds missing from the list, such as USER and PRODUCE, give false.
    if (data.kind != AnKind::MONSTER) return has(always, data.kind);
    return AnKind::isBoss(data.cid) || AnKind::isBoss14(data.cid) || ItemConst::isType(data.cid, ItemConst::DIAOXIANG);
}

bool ThingUtil::isPeaceful(const Thing& thing) {
    AnKind::Kind kind = thing.data().kind;
    // Null for anything but a pet, so another player's pet isn't peaceful.
    auto* pet = dynamic_cast<const Pet*>(&thing);
    return kind == AnKind::NPC || kind == AnKind::PRODUCE || (pet && pet->isOwn());
}

static const Answer isNear(Hooks::isInview, [](int64_t id, int cells) {
    const Thing *thing = ThingUtil::getThingById(id), *player = session<ThingSprite>().player();
    return thing && player && MapUtil::canReach(player->pathPosition, thing->pathPosition, cells);
});

static const Offer<&ThingUtil::getThingById, &ThingUtil::getAnimalById, &ThingUtil::getThingsByKind,
                   &ThingUtil::getMonsterByCid>
    thingsForScripts;
// Filtering through canPro keeps this list in step with what getProBase skips.
static const OfferAs refused("ThingUtil.canNotProArr", Told{[] {
                                 std::vector<std::string> ids;
                                 for (const auto& [id, until] : session<RefusedThings>().things.all())
                                     if (!ThingUtil::canPro(id)) ids.push_back(idText(id));
                                 return ids;
                             }});
