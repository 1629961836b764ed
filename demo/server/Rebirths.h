#pragma once
#include <cstdint>

namespace demo {

// How often a character was reborn (转生): role.get<Rebirths>().level.
struct Rebirths {
    static constexpr const char* saved = "rebirths";
    int32_t level = 0;
    int32_t exchanged = 0;  // how often he has exchanged a level for points
};

}  // namespace demo
