#pragma once
#include <string>

// The folders with the game's files.
struct Folders {
    // The installed files: "application.json" and "assets". The game only reads them.
    static inline std::string package;
    // The files that the game writes for the present user of the device.
    static inline std::string storage;

    // Sets both folders. An empty argument means the default: the package is the folder of the program, and the storage
    // lies where applications store data of the user. Throws an error with a message for the player if one of the
    // folders can't be used.
    static void find(const std::string& packageArgument = {}, const std::string& storageArgument = {});
};
