#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr EventOf<OwnSlot, int32_t> addTradingItem{"addTradingItem"};  // item, count
inline constexpr EventOf<> Cancel_Trading{"Cancel_Trading"};
inline constexpr EventOf<> S_DueCancel_Trading{"S_DueCancel_Trading"};  // the partner has gone
inline constexpr EventOf<> tradingMsg{"tradingMsg"};

// For scripts.
inline constexpr EventOf<int32_t, int32_t> add_Trading_money{"add_Trading_money"};  // coins, ingots
inline constexpr EventOf<> clear_bag_item_the_gray{"clear_bag_item_the_gray"};

}  // namespace Events
