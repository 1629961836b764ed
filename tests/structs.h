#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

// A struct as the sources declare it. Tests compare the present structs with the former ones.
struct Declared {
    std::string file, bases;
    std::string state;                         // the name under which the server saves the struct; empty if it doesn't
    std::vector<std::string> fields;           // the saved fields, in their order
    std::map<std::string, std::string> types;  // the type of each field
};
extern std::multimap<std::string, Declared> structs;
extern std::map<std::string, std::set<std::string>>
    states;  // the source files that save something, by the name under which they do

// Adds the structs of a source file to `structs` and `states`.
void readStructs(const std::filesystem::path& file);
