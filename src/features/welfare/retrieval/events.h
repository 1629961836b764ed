/*
 * Carries the list of missed rewards and the requests to retrieve them.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct Retrievable;
struct Retrieved;

namespace Events {

// Takes a row's id and a Retrievable::Mode; the `num` in the answer replaces that row's.
inline constexpr CommandOf<Retrieved(int32_t, int32_t)> S_ZiYuanZhaoHui{"S_ZiYuanZhaoHui", 101804};
inline constexpr CommandOf<std::vector<Retrievable>()> S_ZiYuanZhaoHuiData{"S_ZiYuanZhaoHuiData", 101805};
inline constexpr EventOf<std::vector<Retrievable>> ziyuanzhaohuiUpdate{"ziyuanzhaohuiUpdate"};

}  // namespace Events
