#pragma once
#include "base/name.h"
#include "base/owner.h"

#include <span>

// Classes that data calls by their short names: panel keys, the rows of lists, scripts.
struct Class {
    std::string_view name;
    Owner* (*make)();
};
template <class T> Owner* makeNew() {
    return new T;
}  // one function wherever it is named, so that it tells classes apart
template <class T> constexpr Class classOf{className<T>(), &makeNew<T>};

const Class* findClass(std::string_view name);
// A new object each time; nothing when no class has this name. A script's class goes before the compiled one.
std::shared_ptr<Owner> runScript(std::string_view name);

// What opens under a key.
struct PanelKey {
    std::string_view key;
    Class view;
};
std::span<const PanelKey> panels();
const PanelKey* findPanel(std::string_view key);

void enterClass(const Class& entered);
void enterPanel(const PanelKey& entered);

// Stands at the end of a class's own file: that is all it takes to be found.
template <class First, class... Rest> struct Registered {
    Registered() { enterClass(classOf<First>), (enterClass(classOf<Rest>), ...); }
    // The first class is also the panel that opens under this key.
    explicit Registered(std::string_view key) : Registered() { enterPanel({key, classOf<First>}); }
};
