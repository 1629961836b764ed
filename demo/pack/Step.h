#pragma once
#include "base/value.h"

#include <functional>
#include <string>
#include <vector>

// A part of the package that is made by itself, and made again only when something changed that it is made from. Each
// enters itself at the end of its own file.
struct Step {
    // Reads the sources and writes files below `out`. The sources are files and folders: paths in the project, or whole
    // ones.
    using Make = std::function<void(const std::string& out)>;
    Step(std::string name, std::vector<std::string> sources, Make make);
    // What it needs of a table in demo/data. It is handed that and nothing else, so no other line there matters to it.
    struct Rows {
        std::string table;
        std::vector<std::string> fields;
    };
    Step(std::string name, std::vector<std::string> sources, Rows rows,
         void (*make)(const std::string& out, const Value& rows));

    // Makes all parts of the package beside each other. False when one of them failed; the others are whole.
    static bool makeAll(const std::string& out);

    std::string name;
    std::vector<std::string> sources;
    Rows rows;
    Make make;
};

// Runs f(0) to f(count - 1), on all processors.
void together(size_t count, const std::function<void(size_t)>& f);
template <class List, class F> void eachTogether(List& list, F f) {
    together(list.size(), [&](size_t i) { f(*(list.begin() + static_cast<ptrdiff_t>(i))); });
}
