#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_bodyListdata{"r_bodyListdata"};  // the server has sent the player's equipment

}  // namespace Events
