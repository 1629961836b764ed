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

// Registers a class, so that findUsed() finds it by its name. A class that some code creates with make<T>() and without
// arguments registers itself at the program's start, because make<T>() mentions isUsed<T>.
void useClass(const Class& made);
// Null when no registered class has this name, and also when several have it: each file may have a class "Row".
const Class* findUsed(std::string_view name);
template <class T> inline const bool isUsed = [] {
    useClass(classOf<T>);
    return true;
}();
