#pragma once
#include "base/value.h"

#include <string>

// Stores small settings on the device. Each name has an object with a few fields, for example
// KeyValueStore::get("__domain").s("value").
struct KeyValueStore {
    // Null if nothing is stored under this name.
    static Value get(const std::string& name);
    // Replaces all fields of the name. Returns false if they can't be written.
    static bool set(const std::string& name, const Value& fields);
};
