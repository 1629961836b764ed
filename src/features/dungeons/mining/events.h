#pragma once
#include "base/event.h"

struct Miner;

namespace Events {

inline constexpr EventOf<Miner> rNpcGuajiData{"rNpcGuajiData"};
inline constexpr EventOf<> update_wkttt{"update_wkttt"};
inline constexpr EventOf<> upwkttt_killok{"upwkttt_killok"};

}  // namespace Events
