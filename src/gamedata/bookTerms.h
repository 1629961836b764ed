#pragma once
#include "base/value.h"

// Returns the conditions for learning a skill from a secret book, a row of the table "skill_up". If the player's
// present class isn't his first one, the columns ending with "_ex" replace the usual ones.
inline Value bookTerms(Value row, bool isFirstClass) {
    if (!isFirstClass)
        for (const char* field : {"child", "value", "amount", "desc", "qianwang"})
            if (Value other = row[std::string(field) + "_ex"]; !other.isNull()) row.set(field, other);
    return row;
}
