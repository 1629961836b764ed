#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>

struct WornStone;

namespace Events {

// The player has selected this gem (宝石) in his bag.
inline constexpr EventOf<std::shared_ptr<PropsVO>> s_baoshichange{"s_baoshichange"};
// A gem has been inlaid. The value is the number of its slot among all items.
inline constexpr EventOf<std::optional<int32_t>> r_baoshishanguan{"r_baoshishanguan"};
// Inlays a gem. The values are the part from 1, the gem, its kind, and the gem slot: 7 for the slot that takes all
// kinds, and 0 for the others, which the server finds by the kind.
inline constexpr EventOf<int32_t, OwnSlot, int32_t, std::optional<int32_t>> s_hunshiadd{"s_hunshiadd"};
inline constexpr CommandOf<WornStone(OwnSlot)> s_hunshiup{"s_hunshiup", 100312};  // upgrades an inlaid gem
inline constexpr EventOf<bool> s_qianghuang{"s_qianghuang"};  // shows or hides the page beside the gem slots
// A gem has been upgraded. The value is the number of its slot among all items.
inline constexpr EventOf<std::optional<int32_t>> SHOW_UP_EFF_FOR_HUNSHI{"SHOW_UP_EFF_FOR_HUNSHI"};

}  // namespace Events
