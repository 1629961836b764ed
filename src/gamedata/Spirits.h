#pragma once
#include "base/value.h"

#include <vector>

// Spirit equipment by the tables: one piece is worn in each of its parts, which stand together in groups. The server
// counts with the same.
struct Spirit {
    int32_t cid = 0, part = 0, level = 0, stars = 0;
};

struct Spirits {
    using Worn = std::vector<Spirit>;
    using Parts = std::vector<int32_t>;
    enum Resonance { OfLevels, OfQualities };

    static bool isPart(int32_t part) { return part > 400 && part < 499; }
    // The groups in their order, as the parts of the pieces that belong to them.
    static std::vector<Parts> groups();

    static const Value& levelRow(int32_t part, int32_t level);
    static const Value& starRow(int32_t stars);

    // What a group's pieces give together when they have so many levels, or are of such quality.
    static const Value& tiers(Resonance kind, size_t group);
    static int32_t counted(Resonance kind, const Value& tiers, const Value& tier, const Worn& members);
    static int reached(Resonance kind, const Value& tiers, const Worn& members);  // -1: none

    // What all of it gives to a class: the pieces alone, and with the resonance of the groups.
    static Value ofPieces(const Worn& worn, int32_t job);
    static Value property(const Worn& worn, int32_t job);
    static Worn membersOf(const Parts& group, const Worn& worn);
};
