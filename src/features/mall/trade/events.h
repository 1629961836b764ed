#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> addTradingItem{"addTradingItem"};  // seq, count
inline constexpr EventOf<> Cancel_Trading{"Cancel_Trading"};
inline constexpr EventOf<> tradingMsg{"tradingMsg"};

}  // namespace Events
