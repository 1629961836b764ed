#pragma once
#include "base/event.h"

#include <cstdint>

struct HeroList;
struct HeroSummary;

namespace Events {

inline constexpr CommandOf<HeroList()> return_hero_chongzhi{"return_hero_chongzhi", 100622};
inline constexpr CommandOf<void(int32_t)> S_zhanshenzhaohuan{"S_zhanshenzhaohuan", 100607};
inline constexpr CommandOf<HeroSummary()> send_dun_win_shenqi{"send_dun_win_shenqi", 100687};
inline constexpr CommandOf<void(int32_t attacks)> send_hero_moshi{"send_hero_moshi", 100807};
inline constexpr CommandOf<int32_t()> send_hero_zhaohuan{"send_hero_zhaohuan", 100608};
inline constexpr EventOf<> up_hero_jnlevel{"up_hero_jnlevel"};
inline constexpr EventOf<int64_t> up_skill_level{"up_skill_level"};  // hero

// For scripts.
inline constexpr CommandOf<HeroList()> HERO_INFO{"HERO_INFO", 100622};
inline constexpr EventOf<> heroprochange{"heroprochange"};
inline constexpr EventOf<> upherohp{"upherohp"};
inline constexpr EventOf<bool> up_hero_zslevel{"up_hero_zslevel"};  // it has risen
inline constexpr EventOf<> hero_skill_change{"hero_skill_change"};
inline constexpr CommandOf<void()> sendheroupdata{"sendheroupdata", 100617};
inline constexpr EventOf<> uphero_exp{"uphero_exp"};
inline constexpr EventOf<> upzhenbaojiengn{"upzhenbaojiengn"};

}  // namespace Events
