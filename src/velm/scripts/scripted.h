#pragma once
#include "base/owner.h"
#include "script/ScriptValue.h"

class UIBase3D;

// Returns the script object for an object of the game, which is the same one each time. Scripts can use the members
// that all components have, the properties that layout documents can set, and the parts that a document names.
ScriptValue scripted(Owner& object);

// Sends an event of the component to the scripts that listen to it.
void tellScripts(UIBase3D& part, const std::string& event);

// The name of an object's class without its namespace, like className<T>() for a type.
std::string classNameOf(const Owner& object);
