#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> S_UseCangbaotu{"S_UseCangbaotu"};       // seq
inline constexpr EventOf<bool> show_changbaopanel{"show_changbaopanel"};  // on

}  // namespace Events
