#pragma once
#include <string>

// Where the game's files lie.
struct Folders {
    static inline std::string package;  // what came with the game: "application.json" and "assets"; only read
    static inline std::string storage;  // what it writes for this user

    // Start arguments name either folder; else the package is beside the program, and the storage where the desktop
    // keeps data of its users. Throws a sentence for the player when one of them can't be used.
    static void find(const std::string& packageArgument = {}, const std::string& storageArgument = {});
};
