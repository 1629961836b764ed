#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> return_hero_chongzhi{"return_hero_chongzhi"};
inline constexpr EventOf<int32_t> S_zhanshenzhaohuan{"S_zhanshenzhaohuan"};
inline constexpr EventOf<> send_dun_win_shenqi{"send_dun_win_shenqi"};
inline constexpr EventOf<int32_t> send_hero_moshi{"send_hero_moshi"};  // attacks
inline constexpr EventOf<> send_hero_zhaohuan{"send_hero_zhaohuan"};
inline constexpr EventOf<> up_hero_jnlevel{"up_hero_jnlevel"};
inline constexpr EventOf<int64_t> up_skill_level{"up_skill_level"};  // hero

// For scripts.
inline constexpr EventOf<> HERO_INFO{"HERO_INFO"};
inline constexpr EventOf<> heroprochange{"heroprochange"};
inline constexpr EventOf<> upherohp{"upherohp"};
inline constexpr EventOf<bool> up_hero_zslevel{"up_hero_zslevel"};  // it has risen
inline constexpr EventOf<> hero_skill_change{"hero_skill_change"};
inline constexpr EventOf<> sendheroupdata{"sendheroupdata"};
inline constexpr EventOf<> uphero_exp{"uphero_exp"};
inline constexpr EventOf<> upzhenbaojiengn{"upzhenbaojiengn"};

}  // namespace Events
