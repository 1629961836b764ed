#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> upsuffer_exp{"upsuffer_exp"};  // the player's experience has changed
inline constexpr EventOf<int32_t, int32_t, bool> return_jingyansuff{"return_jingyansuff"};

}  // namespace Events
