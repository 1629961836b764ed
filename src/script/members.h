#pragma once
#include "script/ScriptValue.h"

// Return the member `name` of a text or a number, such as `length` or `toFixed`. Undefined if there is none.
ScriptValue textMember(const ScriptValue& text, const std::string& name);
ScriptValue numberMember(double number, const std::string& name);
