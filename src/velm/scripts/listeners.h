#pragma once
#include "base/callback.h"
#include "script/ScriptValue.h"

class UIBase3D;

// Returns a callback that calls a script's function. The component keeps the function alive until another function is
// set for the same `event`. Null removes it, and returns an empty callback.
Callback hear(Owner& part, const char* event, const ScriptValue& function);
// Sets a function that shows the tip of a component, instead of the text of its tip.
void tipBy(UIBase3D& part, const ScriptValue& function);
