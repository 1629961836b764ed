#pragma once
#include <cstdint>

namespace demo {

// How often somebody was reborn: role.get<Rebirths>().level.
struct Rebirths {
    static constexpr const char* saved = "rebirths";
    int32_t level = 0, exchanged = 0;
};

}  // namespace demo
