#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_pmbaozhu_leveldata{"r_pmbaozhu_leveldata"};
inline constexpr EventOf<int32_t> send_pmbaozhu_leveldata{"send_pmbaozhu_leveldata"};  // pearl

}  // namespace Events
