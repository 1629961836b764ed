/*
 * Declares two events: one carries nothing, the other two integers.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> s_chongbai_num{"s_chongbai_num"};
inline constexpr EventOf<int64_t, int32_t> s_chongbai_other{"s_chongbai_other"};

}  // namespace Events
