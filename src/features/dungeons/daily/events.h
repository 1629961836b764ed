/*
 * Gives events and one server command fixed argument types, shared by senders and listeners.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

// Named only in a signature below; code that reads the records needs the full definition.
struct DungeonRecord;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> fubenAnimalNum{"fubenAnimalNum"};
inline constexpr EventOf<> r_fubenAwad{"r_fubenAwad"};
inline constexpr EventOf<> return_cailiaofubens{"return_cailiaofubens"};
inline constexpr EventOf<> sfubenshibai{"sfubenshibai"};
inline constexpr CommandOf<std::vector<DungeonRecord>()> up_cailiaofubens{"up_cailiaofubens", 102106};

}  // namespace Events
