#pragma once
#include "script/registry.h"

#include <unordered_map>

// Other names of classes, which scripts use: {name, class}. Several may lead to one.
struct ClassNames {
    ClassNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all);
    static const std::unordered_map<std::string_view, std::string_view>& all();
};

// What is a part of another class now: {part, class}. The name leads there, and behind "new" to the session's one
// object of it; a script of that name stands in for nothing. Some are only a layout, NAMEUI.
struct PartNames {
    PartNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all);
    static const std::unordered_map<std::string_view, std::string_view>& all();
};

// Under which name a script stands in for a class; "" when none does.
std::string scriptFor(std::string_view className);
// The feature of the controller whose place a script's class takes: one that extends it goes on from it instead.
std::optional<std::string_view> replacedController(const std::string& script);
// The session's one of a controller that is there already, which would hear and answer everything twice; else a new
// one.
std::shared_ptr<Owner> makeCompiled(const Class& known);
