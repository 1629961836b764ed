#pragma once
#include <map>
#include <string>

// One archive holds all that changed from one version to another. An entry without content takes away the file or
// folder of its name.
struct PatchArchive {
    static constexpr const char* notes = "info.txt";  // for the player

    // Unpacks a zip file into a folder: all of it or nothing, since tables of one version beside texts of another would
    // be worse than the old ones. Says what was wrong with it.
    static std::string unpack(const std::string& archive, const std::string& folder);
    // Goes on where the game was ended while it put the files in their places.
    static void finish(const std::string& folder);
    // The bytes of an archive of these files by path.
    static std::string write(const std::map<std::string, std::string>& files);
};
