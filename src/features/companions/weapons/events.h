#pragma once
#include "base/event.h"

#include <optional>
#include <string>

namespace Events {

inline constexpr EventOf<> shenbing_info{"shenbing_info"};  // the server has sent the divine weapons
// Plays an effect in the window of the divine weapons. The values are the name of the effect, and the weapon that has
// to be selected for it.
inline constexpr EventOf<std::string, std::optional<int32_t>> shenbing_showeffect{"shenbing_showeffect"};

}  // namespace Events
