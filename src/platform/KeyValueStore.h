#pragma once
#include "base/value.h"

#include <string>

// Small settings that the device keeps, a few fields under each name: KeyValueStore::get("__domain").s("value").
struct KeyValueStore {
    // Null when nothing is stored.
    static Value get(const std::string& name);
    // Replaces all fields of the name. False when they couldn't be written.
    static bool set(const std::string& name, const Value& fields);
};
