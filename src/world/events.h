#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<> changemapmoster{"changemapmoster"};  // he is there, also when a lost link is back
inline constexpr EventOf<> longchengzhanchenginfo{"longchengzhanchenginfo"};
inline constexpr EventOf<int32_t> mapChange{"mapChange"};                             // map
inline constexpr EventOf<int32_t> minmapChangeid{"minmapChangeid"};                   // scene, another one
inline constexpr EventOf<int32_t> MoblieMouseDown{"MoblieMouseDown"};                 // finger
inline constexpr EventOf<std::optional<int32_t>> OPENXIULUOCHEST{"OPENXIULUOCHEST"};  // kind
inline constexpr EventOf<> playerprochange{"playerprochange"};
inline constexpr EventOf<> playersendmaxmap{"playersendmaxmap"};
inline constexpr EventOf<int32_t> r_addmounts{"r_addmounts"};
inline constexpr EventOf<> s_addmounts{"s_addmounts"};
inline constexpr EventOf<int32_t> sceneenter{"sceneenter"};  // scene

}  // namespace Events
