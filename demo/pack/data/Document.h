#pragma once
#include "base/value.h"

#include <map>

// Collects all mistakes in the files of the demo world, as lines such as "demo/data/items.json5:12: ...".
struct Mistakes {
    void add(const std::string& file, int line, const std::string& what) {
        text += "\n" + file + ":" + std::to_string(line) + ": " + what;
    }
    std::string text;
};

// A file with the rows of some tables, written by hand in JSON5: JSON with comments, names without quotes, and a comma
// allowed after the last item.
struct Document {
    Document(std::string file, const std::string& text, Mistakes& mistakes);

    std::string file;
    Value value;
    // The line of each value in the file, so that a mistake can name it. The key is the path of the value, such as
    // "item.210200001.name".
    std::map<std::string, int> lines;
};
