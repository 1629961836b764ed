#pragma once
#include "base/value.h"

#include <memory>
#include <string>
#include <vector>

struct EquipVO;

// Sets that anything good enough belongs to: so much of a level brings more attributes, and the best step counts. The
// server counts with the same.
struct LevelSuits {
    enum Kind { Worn = 1, Divine, Honour, Stones, Enhanced, Stars, Awakened };

    struct Step {
        int32_t level = 0, needed = 0;
        std::string name;
        Value property;
        const Value* row;
    };
    static std::vector<Step> steps(Kind kind);  // from the lowest
    static bool counts(Kind kind, int32_t part);

    // The levels of those pieces that count, by the tables.
    static std::vector<int32_t> levelsOf(Kind kind, const std::vector<std::shared_ptr<EquipVO>>& worn);
    // How much there is of what a step needs. Awakened levels are added up.
    static int32_t counted(Kind kind, const Step& step, const std::vector<int32_t>& levels);
    // The level of the best step; 0 before the first one.
    static int32_t reached(Kind kind, const std::vector<int32_t>& levels);
    // What it gives; null before the first step.
    static Value property(Kind kind, const std::vector<int32_t>& levels);
};
