#pragma once
#include <map>
#include <string>

// A patch: a zip archive with all files that have changed between two versions of the game. An entry without content
// means that the file or folder with this name has to be deleted.
struct PatchArchive {
    static constexpr const char* notes = "info.txt";  // an entry with a text that tells the player what is new

    // Unpacks the zip file `archive` into a folder. Returns "", or an error message if the archive is damaged. Then the
    // folder stays as it was, because files of different versions don't fit together.
    static std::string unpack(const std::string& archive, const std::string& folder);
    // Completes an installation that was interrupted because the game ended. Does nothing if there is none.
    static void finish(const std::string& folder);
    // Makes an archive from files, whose keys are their paths, and returns its bytes.
    static std::string write(const std::map<std::string, std::string>& files);
};
