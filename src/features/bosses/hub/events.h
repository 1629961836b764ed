#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct BossLife;
struct BossStars;
struct RareDrop;

namespace Events {

inline constexpr EventOf<std::optional<int32_t>> boss_refresh_info{"boss_refresh_info"};  // kind
inline constexpr EventOf<> bossjuanzhou_info{"bossjuanzhou_info"};
inline constexpr EventOf<> bosstixing_infos{"bosstixing_infos"};
// Those of the open world, of other servers and of the island; and of which kind the server has told.
inline constexpr EventOf<std::vector<std::vector<BossLife>>, int32_t> refreshBossTiaoZhanBossData{
    "refreshBossTiaoZhanBossData"};
inline constexpr EventOf<std::optional<int32_t>> refreshshijie_boss{
    "refreshshijie_boss"};  // scrolls, if there are others
inline constexpr CommandOf<std::vector<RareDrop>()> s_jipindiaoluo{"s_jipindiaoluo", 100195};
inline constexpr CommandOf<BossStars(int32_t, int32_t)> sendanimerxing_lvl{"sendanimerxing_lvl", 100199};
inline constexpr EventOf<int32_t, bool> sendBosstixing{"sendBosstixing"};  // boss, on
inline constexpr EventOf<BossStars> upanimer_xinglvldata{"upanimer_xinglvldata"};

// For scripts.
inline constexpr EventOf<int32_t> refreshBossEff{"refreshBossEff"};  // boss
inline constexpr EventOf<> refresh_birnalbossdata{"refresh_birnalbossdata"};

}  // namespace Events
