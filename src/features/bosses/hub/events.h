#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct BossLife;
struct BossStars;
struct RareDrop;

namespace Events {

// Asks the server when bosses come back. The value is a BossLives::Kind; without it the bosses of the open world are
// meant.
inline constexpr EventOf<std::optional<int32_t>> boss_refresh_info{"boss_refresh_info"};
inline constexpr EventOf<> bossjuanzhou_info{"bossjuanzhou_info"};  // the world bosses or the scrolls have changed
inline constexpr EventOf<> bosstixing_infos{"bosstixing_infos"};    // the reminders have changed
// The answer about all other bosses: the lists of BossTiaoZhanMangeS::allBossrrd(), and the kind that was asked for.
inline constexpr EventOf<std::vector<std::vector<BossLife>>, int32_t> refreshBossTiaoZhanBossData{
    "refreshBossTiaoZhanBossData"};
// The player's scrolls have changed. The value is their new number, if it is known.
inline constexpr EventOf<std::optional<int32_t>> refreshshijie_boss{"refreshshijie_boss"};
inline constexpr CommandOf<std::vector<RareDrop>()> s_jipindiaoluo{"s_jipindiaoluo", 100195};
inline constexpr CommandOf<BossStars(int32_t, int32_t)> sendanimerxing_lvl{"sendanimerxing_lvl", 100199};
inline constexpr EventOf<int32_t, bool> sendBosstixing{"sendBosstixing"};  // switches the reminder for a boss on or off
inline constexpr EventOf<BossStars> upanimer_xinglvldata{"upanimer_xinglvldata"};
// For scripts.
inline constexpr EventOf<int32_t> refreshBossEff{"refreshBossEff"};  // boss
inline constexpr EventOf<> refresh_birnalbossdata{"refresh_birnalbossdata"};

}  // namespace Events
