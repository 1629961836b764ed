#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_pmbaozhu_leveldata{"r_pmbaozhu_leveldata"};  // the player wears a new pearl

}  // namespace Events
