#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> return_czmyselesdata{
    "return_czmyselesdata"};                                  // the pool or the player's packets have changed
inline constexpr EventOf<> up_redbagdatas{"up_redbagdatas"};  // opens the next packet

}  // namespace Events
