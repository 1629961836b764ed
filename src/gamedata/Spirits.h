#pragma once
#include "base/value.h"

#include <vector>

// A piece of spirit equipment that a player wears.
struct Spirit {
    int32_t cid = 0, part = 0, level = 0, stars = 0;
};

// Calculates the attributes of spirit equipment. The player wears one piece on each part, and the parts belong to
// groups. A group whose pieces have high levels or a high quality gives additional attributes, its resonance. Client
// and local server both use this.
struct Spirits {
    using Worn = std::vector<Spirit>;
    using Parts = std::vector<int32_t>;
    enum Resonance { OfLevels, OfQualities };

    static bool isPart(int32_t part) { return part > 400 && part < 499; }
    // The parts of each group.
    static std::vector<Parts> groups();

    static const Value& levelRow(int32_t part, int32_t level);
    static const Value& starRow(int32_t stars);

    // The tiers of a group's resonance. Each one is a row with the number that it needs and the attributes that it
    // gives.
    static const Value& tiers(Resonance kind, size_t group);
    // Returns the number that decides whether a group reaches a tier: the sum of the levels of its pieces, or how many
    // pieces have at least the quality of the tier. `members` are the worn pieces of the group.
    static int32_t counted(Resonance kind, const Value& tiers, const Value& tier, const Worn& members);
    // The index of the highest tier that is reached; -1 for none.
    static int reached(Resonance kind, const Value& tiers, const Worn& members);

    // ofPieces() returns the attributes that all worn pieces give to a class, and property() these together with the
    // resonance of the groups.
    static Value ofPieces(const Worn& worn, int32_t job);
    static Value property(const Worn& worn, int32_t job);
    // The worn pieces that belong to a group.
    static Worn membersOf(const Parts& group, const Worn& worn);
};
