#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> changeButLabel{"changeButLabel"};  // the fight has begun
inline constexpr EventOf<> fengmonunchange{"fengmonunchange"};
inline constexpr EventOf<> fengmostart{"fengmostart"};  // the player summons a demon, perhaps before the fight
inline constexpr EventOf<int32_t> returnfengmobo{"returnfengmobo"};  // the number of the wave that has come
inline constexpr CommandOf<void(int32_t, int32_t)> s_awadFengMo{"s_awadFengMo", 102004};
inline constexpr EventOf<int32_t, int32_t> S_FengMoYiJianWanCheng{"S_FengMoYiJianWanCheng"};
inline constexpr EventOf<int32_t> S_UseItemFengMo{"S_UseItemFengMo"};
// Claims the reward for defending the seal of the demons. The values are the number of the option that the player has
// chosen, and its price in ingots.
inline constexpr EventOf<int32_t, int32_t> tafang_lingqujiangli{"tafang_lingqujiangli"};
inline constexpr EventOf<int64_t, int32_t, int32_t> updatefengmoexp{"updatefengmoexp"};

// For scripts.
inline constexpr CommandOf<void()> FengMoNpcAllLvl{"FengMoNpcAllLvl", 102005};
inline constexpr CommandOf<void(int64_t guard)> FengMoNPCLvlUp{"FengMoNPCLvlUp", 102003};

}  // namespace Events
