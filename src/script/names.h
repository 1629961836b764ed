#pragma once
#include "script/registry.h"

#include <unordered_map>

// Other names by which scripts know the game's classes: {name, class}. A class can have several names. A script's class
// with one of these names replaces or extends the game's class.
struct ClassNames {
    ClassNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all);
    static const std::unordered_map<std::string_view, std::string_view>& all();
};

// Names of classes that scripts use, but that the game has only as a part of another class: {name, class}. Under such a
// name scripts find the members of the other class, and `new` returns the session's one object of it. Unlike with
// ClassNames, a script's class with such a name replaces nothing. Where the other class is only a layout, called
// NAMEUI, `new` creates one.
struct PartNames {
    PartNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all);
    static const std::unordered_map<std::string_view, std::string_view>& all();
};

// Returns the name of the script's class that replaces or extends the game's class `className`, or "" if there is none.
std::string scriptFor(std::string_view className);
// If the script's class `script` replaces a controller of the game, returns the feature of this controller, see
// featureOf(). A script's class that extends the controller doesn't replace it.
std::optional<std::string_view> replacedController(const std::string& script);
// Creates an object of the game's own class. If it is a controller that the session already has, returns that one
// instead, because a second controller would handle all events and answers again.
std::shared_ptr<Owner> makeCompiled(const Class& known);
