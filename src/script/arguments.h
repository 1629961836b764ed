#pragma once
#include "script/ScriptValue.h"

// What functions that scripts know take, and how much they may make.

inline const ScriptValue& argument(const ScriptArgs& args, size_t i) {
    static const ScriptValue nothing;
    return i < args.size() ? args[i] : nothing;
}
// A place among so many, counted from the end when it is negative.
std::ptrdiff_t place(size_t count, const ScriptArgs& args, size_t which, size_t otherwise);

constexpr size_t longestText = 16u << 20;
void countText(size_t size);
