#include "world/entities/ThingMap.h"

#include "base/maps.h"
#include "world/entities/Thing.h"

Thing* ThingMap::get(ThingKey key) const { return valueIn(idDic_, key); }

void ThingMap::add(std::shared_ptr<Thing> thing) {
    idDic_[thing->key] = thing.get();
    all_.push_back(std::move(thing));
}

std::shared_ptr<Thing> ThingMap::remove(const Thing& thing) {
    if (get(thing.key) != &thing) return nullptr;
    idDic_.erase(thing.key);
    auto place = std::ranges::find(all_, &thing, &std::shared_ptr<Thing>::get);
    std::shared_ptr<Thing> removed = std::move(*place);
    if (!walks_) all_.erase(place);
    return removed;
}
