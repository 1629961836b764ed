#pragma once
#include "base/value.h"

// What a row of "skill_up" asks for a secret book: of who plays another class than his first it may be something else.
inline Value bookTerms(Value row, bool isFirstClass) {
    if (!isFirstClass)
        for (const char* field : {"child", "value", "amount", "desc", "qianwang"})
            if (Value other = row[std::string(field) + "_ex"]; !other.isNull()) row.set(field, other);
    return row;
}
