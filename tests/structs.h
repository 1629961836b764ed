#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

// Structs as the sources write them, for tests that compare them with what they were.
struct Declared {
    std::string file, bases, state;            // where it is, and under which name it is kept
    std::vector<std::string> fields;           // those of its row
    std::map<std::string, std::string> types;  // of all fields
};
extern std::multimap<std::string, Declared> structs;
extern std::map<std::string, std::set<std::string>> states;  // the files that keep something under a name

void readStructs(const std::filesystem::path& file);
