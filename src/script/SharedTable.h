#pragma once
#include "script/ScriptValue.h"

// As fromValue() shows a table; but what a script changes in it, all have who hold that table.
ScriptValue sharedTable(const Value& table);
