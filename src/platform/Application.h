#pragma once
#include <string>
#include <vector>

// What the package says of itself, in its file "application.json".
struct Application {
    static inline std::string id;  // also names the folder that the game writes to
    static inline std::string name;
    static inline std::string version;
    static inline std::vector<std::string> modules;  // of other makers; the first one is the channel's

    static inline bool exiting = false;  // set by whoever wants the game to end after this frame
    static inline bool inBackground = false;

    // Throws a sentence for the player when the file is missing or broken.
    static void read(const std::string& file);
};
