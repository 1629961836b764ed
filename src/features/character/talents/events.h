#pragma once
#include "base/event.h"

struct TalentRecord;

namespace Events {

inline constexpr EventOf<> rnewtianfu_uplvl{"rnewtianfu_uplvl"};
inline constexpr EventOf<> rnewtianfudata{"rnewtianfudata"};
inline constexpr CommandOf<void()> snewtianfu_uplvl{"snewtianfu_uplvl", 103115};
inline constexpr CommandOf<TalentRecord()> snewtianfudata{"snewtianfudata", 103114};
inline constexpr EventOf<> uptianfu_gan{"uptianfu_gan"};

}  // namespace Events
