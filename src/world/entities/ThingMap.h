#pragma once
#include "gamedata/AnKind.h"

#include <memory>
#include <unordered_map>
#include <vector>

class Thing;

// Identifies a thing in the scene. The ids that the server gives are unique among characters, plants and items. Effects
// and exits are created by the client and have ids of their own, so the type belongs to the key.
struct ThingKey {
    AnKind::Type type;
    int64_t id;

    bool operator==(const ThingKey&) const = default;
    struct Hash {
        size_t operator()(const ThingKey& key) const { return static_cast<uint64_t>(key.id) * 16 + key.type; }
    };
};

// Owns all things of a scene. Other code keeps the key of a thing, not a pointer, and looks it up each time, because
// the thing may have been removed.
class ThingMap {
public:
    Thing* get(ThingKey key) const;  // null if there is no such thing
    void add(std::shared_ptr<Thing> thing);
    // Returns the removed thing, or null if it wasn't in the map.
    std::shared_ptr<Thing> remove(const Thing& thing);
    size_t size() const { return byKey_.size(); }

    // Calls `f` with each thing, in the order in which they were added. `f` may add and remove things. A thing that is
    // removed leaves a gap in the list, which is closed at the end.
    template <class F> void eachValue(F f) {
        ++loops_;
        for (size_t i = 0; i < things_.size(); ++i)
            if (things_[i]) f(*things_[i]);
        --loops_;
        bool hasGaps = things_.size() != size();
        if (loops_ == 0 && hasGaps) std::erase(things_, nullptr);
    }

private:
    std::unordered_map<ThingKey, Thing*, ThingKey::Hash> byKey_;
    std::vector<std::shared_ptr<Thing>> things_;  // null for a thing that was removed during a loop
    int loops_ = 0;                               // how many calls of eachValue are running inside each other
};
