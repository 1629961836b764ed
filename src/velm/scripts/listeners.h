#pragma once
#include "base/callback.h"
#include "script/ScriptValue.h"

class UIBase3D;

// One listener for each thing that a component waits for: the next one takes its place.
Callback hear(Owner& part, const char* event, const ScriptValue& function);
// In place of a text that is shown.
void tipBy(UIBase3D& part, const ScriptValue& function);
