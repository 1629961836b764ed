#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<bool> mobiletask_show{"mobiletask_show"};  // on
inline constexpr EventOf<> return_xinhuodonglist{"return_xinhuodonglist"};
inline constexpr EventOf<int32_t> s_shenmilist{"s_shenmilist"};  // type
inline constexpr EventOf<> updateBangYuanShangCheng{"updateBangYuanShangCheng"};

}  // namespace Events
