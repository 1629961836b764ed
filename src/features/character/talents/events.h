#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> rnewtianfu_uplvl{"rnewtianfu_uplvl"};
inline constexpr EventOf<> rnewtianfudata{"rnewtianfudata"};
inline constexpr EventOf<> snewtianfu_uplvl{"snewtianfu_uplvl"};
inline constexpr EventOf<> snewtianfudata{"snewtianfudata"};
inline constexpr EventOf<> uptianfu_gan{"uptianfu_gan"};

}  // namespace Events
