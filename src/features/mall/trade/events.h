#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr EventOf<OwnSlot, int32_t> addTradingItem{"addTradingItem"};  // offers an item; and the count
inline constexpr CommandOf<void()> Cancel_Trading{"Cancel_Trading", 100406};
inline constexpr EventOf<> S_DueCancel_Trading{"S_DueCancel_Trading"};  // the partner has left, so the trade ends
inline constexpr CommandOf<void()> tradingMsg{"tradingMsg", 100405};

// For scripts.
inline constexpr CommandOf<void(int32_t coins, int32_t ingots)> add_Trading_money{"add_Trading_money", 100404};
inline constexpr EventOf<> clear_bag_item_the_gray{"clear_bag_item_the_gray"};

}  // namespace Events
