#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int64_t> XINGCHENXILIPAODIAN_EXP{"XINGCHENXILIPAODIAN_EXP"};  // the gained experience

// For scripts: the panel of the tomb has opened, and a script may now request the list of skill books that were found
// there. The game itself does nothing with this event. It always sends four zeros for type, npcid, itemId and index.
inline constexpr EventOf<int32_t, int32_t, int32_t, int32_t> shourengumu_date{"shourengumu_date"};

}  // namespace Events
