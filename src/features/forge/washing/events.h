#pragma once
#include "base/event.h"

#include <cstdint>

struct WashTaken;
struct WashWanted;

namespace Events {

inline constexpr CommandOf<void(WashWanted)> send_xilian{"send_xilian", 100267};
inline constexpr EventOf<int32_t, int32_t> send_xilian_sou{"send_xilian_sou"};  // index, lock
inline constexpr EventOf<> send_xilianinfos{"send_xilianinfos"};
inline constexpr CommandOf<void(WashTaken)> send_xiliantihuan{"send_xiliantihuan", 100268};
inline constexpr EventOf<> XiLiang_updatainfo{"XiLiang_updatainfo"};

}  // namespace Events
