#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> return_jinengtupo{"return_jinengtupo"};
inline constexpr EventOf<int32_t> send_jinengtupo{"send_jinengtupo"};
inline constexpr EventOf<> send_mijineng_infos{"send_mijineng_infos"};
inline constexpr EventOf<> skill_tupo_showgan{"skill_tupo_showgan"};

}  // namespace Events
