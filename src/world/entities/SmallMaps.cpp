#include "world/entities/SmallMaps.h"

#include "base/listeners.h"
#include "base/lists.h"
#include "script/ScriptEvents.h"
#include "world/entities/Thing.h"

namespace {

bool isOnMaps(const Thing& thing) {
    constexpr AnKind::Kind all[] = {AnKind::PET,    AnKind::USER, AnKind::NPC,   AnKind::MONSTER,
                                    AnKind::PLAYER, AnKind::EXIT, AnKind::SHIBEI};
    return has(all, thing.data().kind);
}
std::string idOf(const Thing& thing) { return std::to_string(thing.key.id); }

const bool areEntered = [] {
    ScriptEvents::enter(SmallMaps::minaddthing), ScriptEvents::enter(SmallMaps::minmapthingmove);
    ScriptEvents::enter(SmallMaps::minmapdelthing);
    return true;
}();

}  // namespace

void SmallMaps::came(const Thing& thing) {
    if (isOnMaps(thing)) SendEvent(minaddthing, idOf(thing), thing.x(), thing.y(), thing.data().kind);
}
// Everybody's steps are many.
void SmallMaps::moved(const Thing& thing) {
    if (isHeard(minmapthingmove) && isOnMaps(thing)) SendEvent(minmapthingmove, idOf(thing), thing.x(), thing.y());
}
void SmallMaps::went(const Thing& thing) {
    if (isOnMaps(thing)) SendEvent(minmapdelthing, idOf(thing));
}
