#pragma once
#include "gamedata/AnKind.h"

#include <memory>
#include <unordered_map>
#include <vector>

class Thing;

// Tells a thing from all others. All that the server speaks of shares one row of ids; effects and exits, which only the
// client knows, have their own.
struct ThingKey {
    AnKind::Type type;
    int64_t id;

    bool operator==(const ThingKey&) const = default;
    struct Hash {
        size_t operator()(const ThingKey& key) const { return static_cast<uint64_t>(key.id) * 16 + key.type; }
    };
};

// All things of a scene. It owns them: whoever wants to remember one remembers its id, and asks again.
class ThingMap {
public:
    Thing* get(ThingKey key) const;
    void add(std::shared_ptr<Thing> thing);
    // Nothing when it isn't, or is no longer, the one of its key.
    std::shared_ptr<Thing> remove(const Thing& thing);
    size_t size() const { return idDic_.size(); }

    // In the order of their coming. They may come and go meanwhile.
    template <class F> void eachValue(F f) {
        ++walks_;
        for (size_t i = 0; i < all_.size(); ++i)
            if (all_[i]) f(*all_[i]);
        if (--walks_ == 0 && all_.size() != size()) std::erase(all_, nullptr);
    }

private:
    std::unordered_map<ThingKey, Thing*, ThingKey::Hash> idDic_;
    std::vector<std::shared_ptr<Thing>> all_;  // those that went during a walk leave a gap until its end
    int walks_ = 0;
};
