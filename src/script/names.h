#pragma once
#include "script/registry.h"

// Other names of classes, which scripts use: {name, class}. Several may lead to one.
struct ClassNames {
    ClassNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all);
};

// Under which name a script stands in for a class; "" when none does.
std::string scriptFor(std::string_view className);
// The session's one of a controller that is there already, which would hear and answer everything twice; else a new
// one.
std::shared_ptr<Owner> makeCompiled(const Class& known);
