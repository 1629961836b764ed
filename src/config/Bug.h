#pragma once
#include <string>

// Marks the steps of start-up and of the first minutes of play, so that the operators can see where new players stop.
struct Bug {
    // Who reports; "none" until it is known.
    static inline std::string userid = "none", pid = "none", isp = "none";

    static inline bool isSendBUG = false;  // he came in as a beginner, and has seen no place yet

    static constexpr const char* startwebmain = "startwebmain";
    static constexpr const char* connectmapover = "connectmapover";
    static constexpr const char* lvlten = "lvlten";
    static constexpr const char* startgame = "startgame";

    // Nothing leaves the device unless the caller asks for it.
    static void sendBug(const std::string& name, const std::string& text = {}, bool send = false);
};
