#pragma once
#include "base/value.h"

#include <map>

// Everything that is wrong, as lines "demo/data/items.json5:12: ...".
struct Mistakes {
    void add(const std::string& file, int line, const std::string& what) {
        text += "\n" + file + ":" + std::to_string(line) + ": " + what;
    }
    std::string text;
};

// A file of rows as people write them: JSON5, that is JSON with comments, names without quotes, and a comma after the
// last item. It knows its lines, so that a mistake can be shown where it stands.
struct Document {
    Document(std::string file, const std::string& text, Mistakes& mistakes);

    std::string file;
    Value value;
    std::map<std::string, int> lines;  // by the path of the value: "item.210200001.name"
};
