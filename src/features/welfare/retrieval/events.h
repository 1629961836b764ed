#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> S_ZiYuanZhaoHui{"S_ZiYuanZhaoHui"};
inline constexpr EventOf<> S_ZiYuanZhaoHuiData{"S_ZiYuanZhaoHuiData"};
inline constexpr EventOf<> ziyuanzhaohuiUpdate{"ziyuanzhaohuiUpdate"};

}  // namespace Events
