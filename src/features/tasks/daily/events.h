#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> s_awadduobei{"s_awadduobei"};
inline constexpr EventOf<> s_buyRichangnum{"s_buyRichangnum"};
inline constexpr EventOf<> yijianwancheng{"yijianwancheng"};

}  // namespace Events
