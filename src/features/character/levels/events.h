#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<int32_t, std::optional<int32_t>> slevel_giftTime{"slevel_giftTime"};  // kind, 1 for the hero

// For scripts.
inline constexpr EventOf<int64_t> addgouhuoexp{"addgouhuoexp"};  // what bonfires have brought today

}  // namespace Events
