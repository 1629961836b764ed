#pragma once
#include <map>
#include <string>

// One archive holds all that changed from one version to another. An entry without content takes away the file or
// folder of its name.
struct PatchArchive {
    static constexpr const char* notes = "info.txt";  // for the player

    // Unpacks a zip file into a folder. Says what was wrong with it; by then a part may have been written, so the
    // version counts as new only when all went well.
    static std::string unpack(const std::string& archive, const std::string& folder);
    // The bytes of an archive of these files by path.
    static std::string write(const std::map<std::string, std::string>& files);
};
