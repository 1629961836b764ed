#pragma once
#include "base/owner.h"
#include "script/ScriptValue.h"

class UIBase3D;

// An object of the game as scripts see it; the same one each time. They reach what every component has, the properties
// that layout documents can set, and the parts that a document names.
ScriptValue scripted(Owner& object);

// Those that listen for it hear that this has happened to a component.
void tellScripts(UIBase3D& part, const std::string& event);

// The short name of an object's class, as `className` tells it of a type.
std::string classNameOf(const Owner& object);
