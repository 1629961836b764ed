#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> s_wakuangsell{"s_wakuangsell"};  // sells all ores in the bag

// For scripts.
inline constexpr EventOf<> r_wakuangsell{"r_wakuangsell"};
inline constexpr EventOf<int32_t> s_wakuangcishu{"s_wakuangcishu"};

}  // namespace Events
