#pragma once
#include "base/value.h"

#include <functional>
#include <string>
#include <vector>

// A part of the package, such as all sounds. A step is only made again when one of its sources has changed. Each step
// is a constant at the end of the file that makes it; its constructor adds it to the list of all steps.
struct Step {
    // Reads the sources and writes files into the folder `out`.
    using Make = std::function<void(const std::string& out)>;
    // `sources` are all files and folders that `make` reads, either relative to the project or as absolute paths.
    Step(std::string name, std::vector<std::string> sources, Make make);

    // The fields of a table in demo/data that a step reads. `make` gets the rows with only these fields. So the step
    // isn't made again when another field or table changes.
    struct Rows {
        std::string table;
        std::vector<std::string> fields;
    };
    Step(std::string name, std::vector<std::string> sources, Rows rows,
         void (*make)(const std::string& out, const Value& rows));

    // Makes all steps whose sources have changed, at the same time. Returns false when a step failed; the files of the
    // other steps are complete.
    static bool makeAll(const std::string& out);

    std::string name;
    std::vector<std::string> sources;
    Rows rows;
    Make make;
};

// Calls f(0) to f(count - 1) on all processors, and returns when all are finished.
void runInParallel(size_t count, const std::function<void(size_t)>& f);
// Calls f for each item of the list, on all processors.
template <class List, class F> void forEachInParallel(List& list, F f) {
    runInParallel(list.size(), [&](size_t i) { f(*(list.begin() + static_cast<ptrdiff_t>(i))); });
}
