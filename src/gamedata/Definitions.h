#pragma once
#include "base/value.h"

// A table of the game's data, its rows by their ids: table("item")[1001].s("name"). Whatever is absent is null, and
// reads as 0 or "". The names of tables and fields are those of the data file.
const Value& table(std::string_view name);

struct Definitions {
    // Adds the tables of "config/res.dat". Rows of the same id are replaced. False when the file can't be used; then
    // nothing is added.
    static bool onResCompleteHandlerOBJ(const std::string& bytes);

    // The row of a task. The first digit of its id says which table it stands in.
    static const Value& getTask(int32_t id);

    static inline std::string v;  // when the data was built, and its label
};
