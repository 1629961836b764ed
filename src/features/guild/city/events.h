#pragma once
#include "base/event.h"

namespace Events {

// The server has sent new data of the dragon city: of its ruler, the player's bricks, the city of his side, the
// granary, and the shop.
inline constexpr EventOf<> lcchengzhuinfo{"lcchengzhuinfo"};
inline constexpr EventOf<> lczhuaninfo{"lczhuaninfo"};
inline constexpr EventOf<> longchenginfo{"longchenginfo"};
inline constexpr EventOf<> longchengliangcang{"longchengliangcang"};
inline constexpr EventOf<> longchengshop{"longchengshop"};

}  // namespace Events
