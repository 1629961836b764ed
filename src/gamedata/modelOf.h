#pragma once
#include <cstdint>
#include <string>

// The figure of a class, as it stands where one chooses it: a clip of the kind "neiguan".
inline std::string modelOf(int32_t faction, int32_t gender) {
    return "xz_" + std::to_string(faction) + "_" + std::to_string(gender);
}
