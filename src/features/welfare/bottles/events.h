#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

// Drinks a bottle in a Mode, see BottleView.cpp.
inline constexpr EventOf<OwnSlot, int32_t> s_jingyanqiu{"s_jingyanqiu"};

// For scripts.
inline constexpr EventOf<> s_jingyanqiunext{"s_jingyanqiunext"};
inline constexpr EventOf<> s_neigongqiunext{"s_neigongqiunext"};
inline constexpr EventOf<> s_zhishengpingnext{"s_zhishengpingnext"};
inline constexpr EventOf<int32_t> up_jingyanchaoji{"up_jingyanchaoji"};
inline constexpr EventOf<int32_t> up_neigongqchaoji{"up_neigongqchaoji"};
inline constexpr EventOf<int32_t> up_zhishengpingdata{"up_zhishengpingdata"};

}  // namespace Events
