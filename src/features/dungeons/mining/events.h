#pragma once
#include "base/event.h"

#include <cstdint>

struct Miner;

namespace Events {

inline constexpr EventOf<int32_t, int32_t, Miner> rNpcGuajiData{"rNpcGuajiData"};  // 1, level
inline constexpr EventOf<> update_wkttt{"update_wkttt"};
inline constexpr EventOf<> upwkttt_killok{"upwkttt_killok"};

}  // namespace Events
