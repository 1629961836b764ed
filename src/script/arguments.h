#pragma once
#include "script/ScriptValue.h"

// Helpers for the functions that scripts can call: they read arguments, and limit memory and running time.

// Returns undefined if the script has given fewer arguments.
inline const ScriptValue& argument(const ScriptArgs& args, size_t i) {
    static const ScriptValue nothing;
    return i < args.size() ? args[i] : nothing;
}
// Reads the argument `which` as an index into a text or list of `count` elements. A negative argument counts from the
// end, as in slice(-2). Returns `otherwise` if the argument is missing.
std::ptrdiff_t indexArgument(size_t count, const ScriptArgs& args, size_t which, size_t otherwise);

constexpr size_t maxTextSize = 16u << 20;
// Ends the script if a text of this size is too long. Loops that build a text call it in each step.
void checkLength(size_t size);

// Counts newly allocated memory, and ends the running script if all scripts together use too much. Objects and texts
// count themselves in their constructors. Functions that add items to a list call this.
void countMemory(size_t bytes);
// Counts the memory of `result` if it is a list, and returns it.
ScriptValue countedList(ScriptValue result);

// The bytes that the running script may still copy. This is limited because data that is shared within a script's value
// is copied for each place in which it appears when the value is converted for the game.
inline size_t copyBytesLeft = SIZE_MAX;
void countCopied(size_t bytes);

// The longest time for one call from the game into a script, including all that the script calls.
inline int maxRunMilliseconds = 10'000;
// Ends the running script, with everything that it has called. The function that the game has called is disabled, so
// that later calls of it do nothing.
[[noreturn]] void stopScript(const std::string& why);

// Logs an unknown name, such as a mistyped class, to help the authors of scripts. Each name is logged once, and only
// from `Log.level` 1 on.
void logUnknown(std::string_view what, const std::string& name);
