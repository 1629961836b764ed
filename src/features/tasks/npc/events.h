#pragma once
#include "base/event.h"

struct TalkNpcVo;

namespace Events {

// The player has tried to hand in a task, but the server has refused it.
inline constexpr EventOf<> r_track_complete{"r_track_complete"};

// For scripts.
inline constexpr EventOf<TalkNpcVo> talknpc{"talknpc"};  // an NPC begins to talk about a finished task

}  // namespace Events
