#pragma once
#include "base/event.h"

#include <cstdint>

struct BossProgress;

namespace Events {

inline constexpr EventOf<> re_bossboxs_award{"re_bossboxs_award"};
inline constexpr EventOf<> re_bossshoulie_info{"re_bossshoulie_info"};
inline constexpr EventOf<> re_bosssing_award{"re_bosssing_award"};
// Opens a chest: the item in it, and the points that the chest needs.
inline constexpr EventOf<int32_t, int32_t> send_bossboxs_award{"send_bossboxs_award"};
// Exchanges trophies: the item that the player gets, and the number of trophies.
inline constexpr EventOf<int32_t, int32_t> send_bosssing_award{"send_bosssing_award"};
inline constexpr CommandOf<BossProgress()> send_geren_boss{"send_geren_boss", 103015};
inline constexpr CommandOf<BossProgress()> send_quanfu_boss{"send_quanfu_boss", 103017};
inline constexpr EventOf<> upquanmingboss_tishi{"upquanmingboss_tishi"};

// For scripts.
inline constexpr EventOf<> gerendaguaiboss_info{"gerendaguaiboss_info"};
inline constexpr EventOf<> quanfudaguaiboss_info{"quanfudaguaiboss_info"};

}  // namespace Events
