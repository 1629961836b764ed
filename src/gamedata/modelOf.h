#pragma once
#include <cstdint>
#include <string>

// The name of the picture of a class that is shown where the player chooses his class. It is in the folder "neiguan".
inline std::string modelOf(int32_t faction, int32_t gender) {
    return "xz_" + std::to_string(faction) + "_" + std::to_string(gender);
}
