#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int64_t> XINGCHENXILIPAODIAN_EXP{"XINGCHENXILIPAODIAN_EXP"};  // the gained experience

// For scripts.
// Asks for the skill books that were found in the tomb: type, npcid, itemId, index.
inline constexpr EventOf<int32_t, int32_t, int32_t, int32_t> shourengumu_date{"shourengumu_date"};

}  // namespace Events
