#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct Cell;
struct LoopState;

namespace Events {

inline constexpr EventOf<bool> hookstatechange{"hookstatechange"};  // on
inline constexpr EventOf<> player_cancemove{"player_cancemove"};
inline constexpr EventOf<std::vector<Cell>> playerstartmove{"playerstartmove"};
inline constexpr CommandOf<std::vector<int32_t>()> s_fuzhudata{"s_fuzhudata", 101304};
inline constexpr EventOf<int32_t> s_itemlistbuyseq{"s_itemlistbuyseq"};  // container
inline constexpr EventOf<> s_pickallthing{"s_pickallthing"};
inline constexpr EventOf<> s_savefuzhudata{"s_savefuzhudata"};
inline constexpr CommandOf<std::vector<LoopState>()> S_set_Loop{"S_set_Loop", 100920};
inline constexpr EventOf<> setfuzhudata{"setfuzhudata"};

// For scripts.
inline constexpr EventOf<int64_t> s_pickthing{"s_pickthing"};  // item

}  // namespace Events
