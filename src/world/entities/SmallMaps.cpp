/*
 * Turns a thing's arrival, steps and departure into script events that carry the same text id,
 * after filtering by kind.
 */
#include "world/entities/SmallMaps.h"

#include "base/listeners.h"
#include "base/lists.h"
#include "base/number.h"
#include "script/ScriptEvents.h"
#include "world/entities/Thing.h"

namespace {

// All three events share this test, so scripts hear of no move or departure of a kind that is
// never announced.
bool isOnMaps(const Thing& thing) {
    constexpr AnKind::Kind shownKinds[] = {AnKind::PET,    AnKind::USER, AnKind::NPC,   AnKind::MONSTER,
                                           AnKind::PLAYER, AnKind::EXIT, AnKind::SHIBEI};
    return has(shownKinds, thing.data().kind);
}

// Its initialiser enters the events at program start.
const bool eventsAreEntered = [] {
    ScriptEvents::enter(SmallMaps::minaddthing);
    ScriptEvents::enter(SmallMaps::minmapthingmove);
    ScriptEvents::enter(SmallMaps::minmapdelthing);
    return true;
}();

}  // namespace

std::string SmallMaps::idOf(ThingKey key) { return std::to_string(key.type) + "_" + idText(key.id); }

void SmallMaps::came(const Thing& thing) {
    if (isOnMaps(thing)) SendEvent(minaddthing, idOf(thing.key), thing.x(), thing.y(), thing.data().kind);
}
// There are many steps, so the event is only prepared if some script listens to it.
void SmallMaps::moved(const Thing& thing) {
    // During a walk this is still the old place, because Thing::enterCell changes the cell before
    // the feet glide there.
    if (isHeard(minmapthingmove) && isOnMaps(thing)) SendEvent(minmapthingmove, idOf(thing.key), thing.x(), thing.y());
}
void SmallMaps::went(const Thing& thing) {
    if (isOnMaps(thing)) SendEvent(minmapdelthing, idOf(thing.key));
}
