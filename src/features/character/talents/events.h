#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> rnewtianfu_uplvl{"rnewtianfu_uplvl"};
inline constexpr EventOf<> rnewtianfudata{"rnewtianfudata"};
inline constexpr CommandOf<Undeclared()> snewtianfu_uplvl{"snewtianfu_uplvl", 103115};
inline constexpr CommandOf<Undeclared()> snewtianfudata{"snewtianfudata", 103114};
inline constexpr EventOf<> uptianfu_gan{"uptianfu_gan"};

}  // namespace Events
