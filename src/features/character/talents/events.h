#pragma once
#include "base/event.h"

struct TalentRecord;

namespace Events {

inline constexpr EventOf<> rnewtianfu_uplvl{"rnewtianfu_uplvl"};  // the talents have got a new level
inline constexpr EventOf<> rnewtianfudata{"rnewtianfudata"};      // the server has sent the talents
inline constexpr CommandOf<void()> snewtianfu_uplvl{"snewtianfu_uplvl", 103115};
inline constexpr CommandOf<TalentRecord()> snewtianfudata{"snewtianfudata", 103114};
inline constexpr EventOf<> uptianfu_gan{"uptianfu_gan"};  // the talent points have changed

}  // namespace Events
