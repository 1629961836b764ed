#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct Cell;
struct LoopState;

namespace Events {

inline constexpr EventOf<bool> hookstatechange{"hookstatechange"};  // the automatic fight has begun (true) or ended
inline constexpr EventOf<> player_cancemove{"player_cancemove"};    // the player's character has given up his path
inline constexpr EventOf<std::vector<Cell>> playerstartmove{"playerstartmove"};  // he begins to walk along this path
inline constexpr CommandOf<std::vector<int32_t>()> s_fuzhudata{"s_fuzhudata", 101304};  // asks for the assist settings
// Asks the server for the items in this container, such as the bag.
inline constexpr EventOf<int32_t> s_itemlistbuyseq{"s_itemlistbuyseq"};
inline constexpr EventOf<> s_pickallthing{"s_pickallthing"};    // picks up all items around the player
inline constexpr EventOf<> s_savefuzhudata{"s_savefuzhudata"};  // the player has changed an assist setting: store it
inline constexpr CommandOf<std::vector<LoopState>()> S_set_Loop{"S_set_Loop", 100920};  // asks for the repeated tasks
inline constexpr EventOf<> setfuzhudata{"setfuzhudata"};  // the assist settings have come from the server

// For scripts, which raise this event to pick up the item with this id.
inline constexpr EventOf<int64_t> s_pickthing{"s_pickthing"};

}  // namespace Events
