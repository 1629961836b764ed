#pragma once
#include "script/ScriptValue.h"

// What texts and numbers have for scripts, by its name.
ScriptValue textMember(const ScriptValue& text, const std::string& name);
ScriptValue numberMember(double number, const std::string& name);
