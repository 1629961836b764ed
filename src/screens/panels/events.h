#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct ShopVo;

namespace Events {

inline constexpr EventOf<bool> mobiletask_show{"mobiletask_show"};  // whether the main screen is visible
inline constexpr EventOf<> panelComes{"panelComes"};  // a panel opens, and windows that are shown for a moment close
inline constexpr EventOf<> return_xinhuodonglist{"return_xinhuodonglist"};
inline constexpr EventOf<std::optional<int32_t>, std::optional<int32_t>> s_shenmilist{"s_shenmilist"};  // type, NPC
inline constexpr EventOf<std::vector<ShopVo>> updateBangYuanShangCheng{"updateBangYuanShangCheng"};

}  // namespace Events
