#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> lcchengzhuinfo{"lcchengzhuinfo"};
inline constexpr EventOf<> lczhuaninfo{"lczhuaninfo"};
inline constexpr EventOf<> longchenginfo{"longchenginfo"};
inline constexpr EventOf<> longchengliangcang{"longchengliangcang"};
inline constexpr EventOf<> longchengshop{"longchengshop"};

}  // namespace Events
