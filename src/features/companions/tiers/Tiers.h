#pragma once
#include "base/value.h"

#include <vector>

// The mounts or the wings of the game. The player has one mount and one pair of wings. By training it becomes the next
// better one, which is another kind of item and has the next tier. He also puts gear on it.
struct Tiers {
    static constexpr int gearParts = 8;

    int32_t part;        // the body part where the player wears it
    int32_t firstGear;   // the first of the eight parts for its gear
    int32_t goal;        // the goal that the player has to reach for the first one
    const char* levels;  // the table with the price of training, by the id of each tier
    const char* lucky;   // the column of that table with the blessing that a tier needs to become the next one

    static const Tiers mounts, wings;

    std::vector<int32_t> ids() const;  // the kinds of items of all tiers, the lowest first
    int32_t own() const;               // the kind that the player has, or 0
    const Value& levelOf(int32_t id) const;
    static int tierOf(int32_t id);              // begins with 1; 0 for the id 0
    int tier() const { return tierOf(own()); }  // the tier that the player has, or 0
    bool isTop() const { return tier() >= static_cast<int>(ids().size()); }

    bool canBegin() const;  // the player has none yet, and has reached the goal for the first one
    bool canTrain() const;  // he has one that isn't the best, and the material for a step of training
    // The tier that opens a part for gear.
    static int tierFor(int32_t gearPart);
    // The attributes that this mount or these wings give to the player. The gear of a mount increases them.
    Value property(int32_t id) const;
};
