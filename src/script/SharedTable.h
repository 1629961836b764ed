#pragma once
#include "script/ScriptValue.h"

#include <functional>

// Converts a table of the game like fromValue(), but lets scripts change the game's table. A new value for an existing
// field is written into the game's table at once. New fields and changed lists aren't: for these `changed` is called,
// and the caller replaces the game's table by toValue() of the result. That takes a while, so with many changes in a
// row it should be done once at the end.
ScriptValue sharedTable(const Value& table, std::function<void()> changed);
