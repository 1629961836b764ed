#pragma once
#include "base/value.h"

#include <map>
#include <stdexcept>

// A file of rows as people write them: JSON5, that is JSON with comments, names without quotes, and a comma after the
// last item. It knows its lines, so that a mistake can be shown where it stands.
struct Document {
    explicit Document(std::string file);  // throws Mistake

    std::string file;
    Value value;
    std::map<std::string, int> lines;  // by the path of the value: "item.210200001.name"
};

// "demo/data/items.json5:12: ..."
struct Mistake : std::runtime_error {
    Mistake(const std::string& file, int line, const std::string& what)
        : runtime_error(file + ":" + std::to_string(line) + ": " + what) {}
};
