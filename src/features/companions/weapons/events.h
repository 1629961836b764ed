#pragma once
#include "base/event.h"

#include <optional>
#include <string>

namespace Events {

inline constexpr EventOf<> shenbing_info{"shenbing_info"};
inline constexpr EventOf<std::string, std::optional<int32_t>> shenbing_showeffect{
    "shenbing_showeffect"};  // name, and over which weapon

}  // namespace Events
