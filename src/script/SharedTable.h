#pragma once
#include "script/ScriptValue.h"

#include <functional>

// As fromValue() shows a table; but what a script changes in it, all have who hold that table. What it adds makes
// another one, toValue() of this: `changed` tells that there is one, again and again, and it takes a while to make.
ScriptValue sharedTable(const Value& table, std::function<void()> changed);
