#pragma once
#include "base/name.h"

class Owner;

// Classes that data calls by their short names: layouts, panel keys, the rows of lists, scripts.
struct Class {
    std::string_view name;
    Owner* (*make)();
};
template <class T> Owner* makeNew() {
    return new T;
}  // one function wherever it is named, so that it tells classes apart
template <class T> constexpr Class classOf{className<T>(), &makeNew<T>};

// What is made anywhere without arguments has a name by itself, from the program's start on: whoever makes a T mentions
// isUsed<T>. Where several are called alike (each file may have its "Row"), nobody finds any of them.
void useClass(const Class& made);
const Class* findUsed(std::string_view name);
template <class T> inline const bool isUsed = [] {
    useClass(classOf<T>);
    return true;
}();
