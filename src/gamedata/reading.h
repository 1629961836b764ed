#pragma once
#include "base/value.h"

#include <functional>

// The game's large files, read in two steps: the first takes long and may happen beside the game. Nothing comes of
// bytes that are damaged.
std::optional<Value> readTables(std::string_view bytes);  // "config/res.dat"
void addTables(const Value& file);
// The earlier rows live on: windows may be at them.
void replaceTable(std::string_view name, Value rows);
// Does it before a table or a text is read the next time, once for each name: a thousand changes are one then.
void beforeReading(const std::string& name, std::function<void()> change);
void makeChanges();

struct Texts {  // "config/error.dat"
    Value byId;
    std::vector<std::string> doubled;  // ids that have the text of another
};
std::optional<Texts> readTexts(std::string_view bytes);
void addTexts(const Texts& texts);
