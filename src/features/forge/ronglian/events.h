#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<int32_t, std::optional<int32_t>> r_ronglian{"r_ronglian"};  // hasRisen, type
inline constexpr EventOf<> r_rongliandata{"r_rongliandata"};
inline constexpr EventOf<int32_t, int32_t> ronglianadd{"ronglianadd"};    // id, count
inline constexpr EventOf<int32_t, int32_t> ronglianjian{"ronglianjian"};  // id, count

}  // namespace Events
