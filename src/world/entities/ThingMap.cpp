/*
 * Keeps a key index and an owning, ordered list in step.
 */
#include "world/entities/ThingMap.h"

#include "base/maps.h"
#include "world/entities/Thing.h"

Thing* ThingMap::get(ThingKey key) const { return valueIn(byKey_, key); }

void ThingMap::add(std::shared_ptr<Thing> thing) {
    // Must come first, because the move below empties `thing`.
    byKey_[thing->key] = thing.get();
    things_.push_back(std::move(thing));
}

std::shared_ptr<Thing> ThingMap::remove(const Thing& thing) {
    if (get(thing.key) != &thing) return nullptr;
    byKey_.erase(thing.key);
    auto place = std::ranges::find(things_, &thing, &std::shared_ptr<Thing>::get);
    std::shared_ptr<Thing> removed = std::move(*place);
    // During a loop the moved-from null stays, since erasing would shift the next thing into a
    // visited index.
    if (!loops_) things_.erase(place);
    return removed;
}
