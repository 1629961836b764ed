#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct Reincarnation;

namespace Events {

// Spends the points of reincarnations, or takes them back. The values are the fields of PointsRequest.
inline constexpr EventOf<int32_t, std::vector<int32_t>> send_lunhui_fenpei{"send_lunhui_fenpei"};
inline constexpr CommandOf<Reincarnation()> send_lunhui_infos{"send_lunhui_infos", 100110};
inline constexpr CommandOf<void()> send_lunhui_uplevel{"send_lunhui_uplevel", 100111};
// The player's reincarnation level, its experience or its points have changed.
inline constexpr EventOf<> up_lunhui_gantan{"up_lunhui_gantan"};

}  // namespace Events
