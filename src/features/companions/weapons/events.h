#pragma once
#include "base/event.h"

#include <string>

namespace Events {

inline constexpr EventOf<> shenbing_info{"shenbing_info"};
inline constexpr EventOf<std::string> shenbing_showeffect{"shenbing_showeffect"};  // name

}  // namespace Events
