#pragma once
#include <cstdint>
#include <string_view>

// The record of the player's own character, as the server sends it at each login.
struct AnUtil {
    // Makes it the player's. False when it isn't whole: then nothing changes.
    static bool parsePlayerData(std::string_view body);
    // What it takes to get from this level to the next one.
    static int64_t getMaxExp(int32_t level);
};
