#pragma once
#include "base/value.h"
#include "script/ScriptValue.h"

#include <functional>

// As fromValue() shows a table, and `written` hears what a script changes in it: where, from the outside in, and what
// stands there now.
using Written = std::function<void(std::vector<std::string> path, Value now)>;
ScriptValue sharedTable(const Value& table, const Written& written);
