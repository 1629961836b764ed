#pragma once
#include "base/name.h"

class Owner;

// A class that can be created by its short name. Layouts, panel keys, lists and scripts contain such names.
struct Class {
    std::string_view name;
    Owner* (*make)();
};
template <class T> Owner* makeNew() {
    return new T;
}  // a function template and not a lambda: its address is the same in all files, so classes are compared by it
template <class T> constexpr Class classOf{className<T>(), &makeNew<T>};

// Registers a class, so that findUsed() finds it by its name. Classes that some code creates by make<T>() without
// arguments needn't be registered by hand: make<T>() mentions the variable isUsed<T>, and its initialization at the
// program's start registers the class.
void useClass(const Class& made);
// Returns the registered class with this name. The result is null if there is none, and also if several classes have
// the name: several files may each define a class "Row" of their own.
const Class* findUsed(std::string_view name);
template <class T> inline const bool isUsed = [] {
    useClass(classOf<T>);
    return true;
}();
