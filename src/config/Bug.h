#pragma once
#include <string>

// Reports to the operators how far a new player has come in the start-up and in his first minutes of play. From these
// reports they see where new players give up.
struct Bug {
    // The account, the operator and the game server, which are part of each report. "none" until they are known.
    static inline std::string userid = "none", pid = "none", isp = "none";

    static inline bool isSendBUG = false;  // the player has a new character, which hasn't entered a scene yet

    // The names of the steps: the program has started, the player is in his first scene, he has done something for a
    // task before level 10, and he has closed the welcome window.

    static constexpr const char* startwebmain = "startwebmain";
    static constexpr const char* connectmapover = "connectmapover";
    static constexpr const char* lvlten = "lvlten";
    static constexpr const char* startgame = "startgame";

    // Sends a report if `send` is true and the configuration names a server for reports.
    static void sendBug(const std::string& name, const std::string& text = {}, bool send = false);
};
