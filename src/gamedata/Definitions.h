#pragma once
#include "base/value.h"

// A table of the game's data: table("item")[1001].s("name") is the name of the item with the id 1001. A missing table,
// row or column is null, which reads as 0 or "". The names of tables and columns are those in the data file.
const Value& table(std::string_view name);

struct Definitions {
    // Adds the tables of the data file "config/res.dat". Existing rows with the same ids are replaced. Returns false,
    // and adds nothing, when the file is damaged.
    static bool onResCompleteHandlerOBJ(const std::string& bytes);

    // The row of a task. There are several tables of tasks, and the first digit of the id tells which one has it.
    static const Value& getTask(int32_t id);

    static inline std::string v;  // the version of the data: when it was built, and its label
};
