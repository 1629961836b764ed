#pragma once
#include "base/event.h"

#include <cstdint>

struct Miner;

namespace Events {

inline constexpr EventOf<int32_t, int32_t, Miner> rNpcGuajiData{
    "rNpcGuajiData"};  // always 1; the miner's level; the miner
inline constexpr EventOf<> update_wkttt{"update_wkttt"};
inline constexpr EventOf<> upwkttt_killok{"upwkttt_killok"};

}  // namespace Events
