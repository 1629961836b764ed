#pragma once
#include "base/value.h"

#include <memory>
#include <string>
#include <vector>

struct EquipVO;

// A player who wears enough equipment of a high level gets additional attributes, whatever pieces it is. For each kind
// of equipment there are several steps, such as "6 pieces with the level 40 or more". The player gets the attributes of
// the highest step that he has reached. Client and local server both use this.
struct LevelSuits {
    // The kinds: the levels of ordinary equipment, of divine equipment, of equipment of honour, of gems, of enhanced
    // parts of the body, of stars, and of awakened parts. Each kind has its own steps.
    enum Kind { Worn = 1, Divine, Honour, Stones, Enhanced, Stars, Awakened };

    struct Step {
        int32_t level = 0, needed = 0;  // so many pieces must have this level or a higher one
        std::string name;
        Value property;  // the attributes that the step brings
        const Value* row;
    };
    // Returns all steps of a kind, the one with the lowest level first.
    static std::vector<Step> steps(Kind kind);
    // Whether the equipment on this part of the body belongs to this kind.
    static bool counts(Kind kind, int32_t part);

    // Returns the level of each piece in `worn` that belongs to this kind of equipment.
    static std::vector<int32_t> levelsOf(Kind kind, const std::vector<std::shared_ptr<EquipVO>>& worn);
    // Returns the number that is compared with `needed` of a step: how many of the levels are at least that of the
    // step. For Awakened it is the sum of all levels.
    static int32_t counted(Kind kind, const Step& step, const std::vector<int32_t>& levels);
    // Returns the level of the highest step that a player with these levels has reached; 0 if he hasn't reached any.
    static int32_t reached(Kind kind, const std::vector<int32_t>& levels);
    // Returns the attributes of the highest step that a player with these levels has reached; null if he hasn't reached
    // any.
    static Value property(Kind kind, const std::vector<int32_t>& levels);
};
