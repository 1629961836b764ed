#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_pmbaozhu_leveldata{"r_pmbaozhu_leveldata"};

}  // namespace Events
