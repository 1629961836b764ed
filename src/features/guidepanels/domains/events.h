#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// type, npcid, itemId, index: the books that whoever guards the tomb may tell of
inline constexpr EventOf<int32_t, int32_t, int32_t, int32_t> shourengumu_date{"shourengumu_date"};
inline constexpr EventOf<int64_t> XINGCHENXILIPAODIAN_EXP{"XINGCHENXILIPAODIAN_EXP"};  // gain

}  // namespace Events
