#pragma once
#include "base/value.h"

#include <memory>
#include <string>
#include <vector>

struct EquipVO;

// Additional attributes for a player who wears enough pieces with a high level, whatever pieces they are. Each kind has
// several steps, such as "6 pieces from level 40 on", and the highest step that he has reached counts. Client and local
// server both use this.
struct LevelSuits {
    // Which levels count: those of ordinary, divine and honour equipment, of gems, of enhanced parts, of stars, and of
    // awakened parts.
    enum Kind { Worn = 1, Divine, Honour, Stones, Enhanced, Stars, Awakened };

    struct Step {
        int32_t level = 0, needed = 0;  // so many pieces must have this level or a higher one
        std::string name;
        Value property;  // the attributes that the step brings
        const Value* row;
    };
    // All steps, the lowest one first.
    static std::vector<Step> steps(Kind kind);
    // Whether the equipment on this part counts.
    static bool counts(Kind kind, int32_t part);

    // The levels of the worn pieces that count.
    static std::vector<int32_t> levelsOf(Kind kind, const std::vector<std::shared_ptr<EquipVO>>& worn);
    // The number that is compared with `needed` of a step: how many of the levels are high enough, or for Awakened the
    // sum of all levels.
    static int32_t counted(Kind kind, const Step& step, const std::vector<int32_t>& levels);
    // The level of the highest step that is reached; 0 for none.
    static int32_t reached(Kind kind, const std::vector<int32_t>& levels);
    // The attributes that this step brings; null for none.
    static Value property(Kind kind, const std::vector<int32_t>& levels);
};
