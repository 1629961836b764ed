#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

// Asks the server for gifts that are there for a limited time. The first value is 0 after the login and 1 when the hero
// has reached a level with a gift. The second value is 0 for the player and 1 for his hero.
inline constexpr EventOf<int32_t, std::optional<int32_t>> slevel_giftTime{"slevel_giftTime"};

// The player has gained experience at a bonfire. The value is the sum of today. Scripts listen to this event.
inline constexpr EventOf<int64_t> addgouhuoexp{"addgouhuoexp"};

}  // namespace Events
