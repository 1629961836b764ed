#pragma once
#include "base/event.h"

#include <cstdint>

struct WashTaken;
struct WashWanted;

namespace Events {

inline constexpr CommandOf<void(WashWanted)> send_xilian{"send_xilian", 100267};  // washes a part
// Locks or unlocks an attribute of the selected part. The values are its row, and 1 to lock it.
inline constexpr EventOf<int32_t, int32_t> send_xilian_sou{"send_xilian_sou"};
inline constexpr EventOf<> send_xilianinfos{"send_xilianinfos"};  // asks the server for the attributes of all parts
// Replaces the attributes of a part by the result of the last washing.
inline constexpr CommandOf<void(WashTaken)> send_xiliantihuan{"send_xiliantihuan", 100268};
inline constexpr EventOf<> XiLiang_updatainfo{"XiLiang_updatainfo"};  // the server has sent the attributes of all parts

}  // namespace Events
