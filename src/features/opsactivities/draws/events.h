#pragma once
#include "base/event.h"

#include <cstdint>

struct WheelState;

namespace Events {

inline constexpr EventOf<int32_t> return_dazhuanpan_award{"return_dazhuanpan_award"};  // the prize's index, or -1
inline constexpr EventOf<> return_dazhuanpan_info{"return_dazhuanpan_info"};
inline constexpr EventOf<int32_t> return_duobao_award{"return_duobao_award"};  // the cell with the prize, or -1
inline constexpr EventOf<> return_duobao_info{"return_duobao_info"};
inline constexpr CommandOf<WheelState()> send_dazhuanpan_info{"send_dazhuanpan_info", 103022};

}  // namespace Events
