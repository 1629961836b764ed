#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> qiling_chenggong{"qiling_chenggong"};
inline constexpr EventOf<> sendqiling_infodata{"sendqiling_infodata"};
inline constexpr EventOf<> upqiling_infodata{"upqiling_infodata"};

}  // namespace Events
