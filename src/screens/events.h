/*
 * Typed constants for events, each pairing its name with the types of its arguments, if any.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

// Named only as a template argument here, so a declaration is enough.
struct TaskTrackItemVO;

namespace Events {

inline constexpr EventOf<int32_t> richangStateChange{"richangStateChange"};  // state
inline constexpr EventOf<> s_getrichang{"s_getrichang"};
inline constexpr EventOf<> settasktrckdata{"settasktrckdata"};
inline constexpr EventOf<TaskTrackItemVO> taskupdate{"taskupdate"};
inline constexpr EventOf<> updateloopview{"updateloopview"};

// For scripts.
inline constexpr EventOf<std::string> suffer_button_open{"suffer_button_open"};  // panel

}  // namespace Events
