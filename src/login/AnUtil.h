#pragma once
#include <cstdint>
#include <string_view>

// Reads the data of the player's character, which the server sends at each login.
struct AnUtil {
    // Reads the message (PlayerRecord) into the session's UserData. Returns false and changes nothing if the message is
    // too short.
    static bool parsePlayerData(std::string_view body);
    // Returns the experience that a character of this level needs for the next one.
    static int64_t getMaxExp(int32_t level);
};
