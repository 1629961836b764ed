#pragma once
#include "base/value.h"

#include <vector>

// What the player has one of, and trains until it becomes the next better one: his mount, his wings. It is worn in a
// part of its own, and gear for it in eight others.
struct Tiers {
    static constexpr int gearParts = 8;

    int32_t part, firstGear;
    int32_t goal;        // with which he gets the first one
    const char* levels;  // the table of what training takes, by the id of each tier
    const char* lucky;   // and its column that says how much blessing leads to the next one

    static const Tiers mounts, wings;

    std::vector<int32_t> ids() const;  // from the lowest
    int32_t own() const;               // 0 for none
    const Value& levelOf(int32_t id) const;
    // From 1; 0 for none.
    static int tierOf(int32_t id);
    int tier() const { return tierOf(own()); }
    bool isTop() const { return tier() >= static_cast<int>(ids().size()); }

    bool canBegin() const;  // he has none yet, and may
    bool canTrain() const;
    // The tier from which on a part may hold gear.
    static int tierFor(int32_t gearPart);
    // What it gives. Gear makes the mount itself better.
    Value property(int32_t id) const;
};
