#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

// Items have been smelted. The first value is 1 if the furnace has got a new level. The second one is Smelting::type.
inline constexpr EventOf<int32_t, std::optional<int32_t>> r_ronglian{"r_ronglian"};
inline constexpr EventOf<> r_rongliandata{"r_rongliandata"};  // the server has sent the state of the furnace
// The player puts items into the furnace, or takes them out. The values are the id of the item and the count.
inline constexpr EventOf<int32_t, int32_t> ronglianadd{"ronglianadd"};
inline constexpr EventOf<int32_t, int32_t> ronglianjian{"ronglianjian"};

}  // namespace Events
