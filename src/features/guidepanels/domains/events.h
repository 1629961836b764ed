#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int64_t> XINGCHENXILIPAODIAN_EXP{"XINGCHENXILIPAODIAN_EXP"};  // gain

// For scripts.
// type, npcid, itemId, index: the books that whoever guards the tomb may tell of
inline constexpr EventOf<int32_t, int32_t, int32_t, int32_t> shourengumu_date{"shourengumu_date"};

}  // namespace Events
