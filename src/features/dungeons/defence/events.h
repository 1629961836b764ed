#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> changeButLabel{"changeButLabel"};  // the fight has begun
inline constexpr EventOf<> fengmonunchange{"fengmonunchange"};
inline constexpr EventOf<> fengmostart{"fengmostart"};               // a demon was called, maybe too early
inline constexpr EventOf<int32_t> returnfengmobo{"returnfengmobo"};  // wave
inline constexpr CommandOf<void(int32_t, int32_t)> s_awadFengMo{"s_awadFengMo", 102004};
inline constexpr EventOf<int32_t, int32_t> S_FengMoYiJianWanCheng{"S_FengMoYiJianWanCheng"};
inline constexpr EventOf<int32_t> S_UseItemFengMo{"S_UseItemFengMo"};
inline constexpr EventOf<int32_t, int32_t> tafang_lingqujiangli{"tafang_lingqujiangli"};  // index, money
inline constexpr EventOf<int64_t, int32_t, int32_t> updatefengmoexp{"updatefengmoexp"};

// For scripts.
inline constexpr CommandOf<void()> FengMoNpcAllLvl{"FengMoNpcAllLvl", 102005};
inline constexpr CommandOf<void(int64_t guard)> FengMoNPCLvlUp{"FengMoNPCLvlUp", 102003};

}  // namespace Events
