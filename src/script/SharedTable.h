#pragma once
#include "script/ScriptValue.h"

#include <functional>

// As fromValue() shows a table; but what a script changes in it, all have who hold that table. What it adds makes
// another one, toValue() of this, of which `changed` tells.
ScriptValue sharedTable(const Value& table, std::function<void()> changed);
