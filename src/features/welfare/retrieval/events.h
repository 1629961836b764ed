#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct Retrievable;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> S_ZiYuanZhaoHui{"S_ZiYuanZhaoHui"};
inline constexpr EventOf<> S_ZiYuanZhaoHuiData{"S_ZiYuanZhaoHuiData"};
inline constexpr EventOf<std::vector<Retrievable>> ziyuanzhaohuiUpdate{"ziyuanzhaohuiUpdate"};

}  // namespace Events
