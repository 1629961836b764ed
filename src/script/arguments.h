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
void checkLength(size_t size);  // of a text, while it still grows
// Ends a script when all of them hold too much. Objects and texts count by themselves, and of lists what is added.
void countRoom(size_t bytes);
ScriptValue counted(ScriptValue given);
// What a value shares is there for each time that it stands in it once the game has it: a run copies so many bytes.
inline size_t copiesLeft = SIZE_MAX;
void countCopied(size_t bytes);

inline int longestRun = 10'000;  // milliseconds, for all that a call from outside leads to
// Ends all of that. What was called isn't called again.
[[noreturn]] void stopRun(const std::string& why);

// For who writes them: what nobody knows, such as a mistyped class, is told once, at Log.level 1.
void tellMissed(std::string_view what, const std::string& name);
