#pragma once
#include <string>
#include <vector>

// Information about the installed game, from the file "application.json" of its package.
struct Application {
    static inline std::string id;  // also the name of the folder in which the game stores its files
    static inline std::string name;
    static inline std::string version;
    // The modules of other companies. The first one belongs to the channel that sells the game, see ChannelSdk.
    static inline std::vector<std::string> modules;

    static inline bool exiting = false;       // if set to true, the program ends after this frame
    static inline bool inBackground = false;  // whether the game is minimised

    // Throws an error with a message for the player if the file is missing or damaged.
    static void read(const std::string& file);
};
