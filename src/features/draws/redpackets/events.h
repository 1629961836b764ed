#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> return_czmyselesdata{"return_czmyselesdata"};
inline constexpr EventOf<> up_redbagdatas{"up_redbagdatas"};

}  // namespace Events
