#pragma once
#include "base/value.h"

#include <functional>

// Loads the game's data files in two steps. readTables() and readTexts() take long, and can run on another thread.
// Their result is empty when the file is damaged. addTables() and addTexts() then add the result to the game's data.
std::optional<Value> readTables(std::string_view bytes);  // reads "config/res.dat"
void addTables(const Value& file);
// Replaces all rows of a table. The earlier rows aren't deleted, because windows may still refer to them.
void replaceTable(std::string_view name, Value rows);
// Stores a change to a table or to the texts, which is made when one of them is read the next time. A second change
// with the same name is dropped, so that a script can call this a thousand times while the change is made only once.
void beforeReading(const std::string& name, std::function<void()> change);
// Makes all changes that beforeReading() has stored.
void makeChanges();

// The content of "config/error.dat".
struct Texts {
    Value byId;
    std::vector<std::string> doubled;  // a message for each text that the file contains twice
};
std::optional<Texts> readTexts(std::string_view bytes);
void addTexts(const Texts& texts);
