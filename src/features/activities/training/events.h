#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> upsuffer_exp{"upsuffer_exp"};  // how much experience there is
inline constexpr EventOf<int32_t, int32_t, bool> return_jingyansuff{"return_jingyansuff"};

}  // namespace Events
