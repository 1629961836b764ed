#pragma once
#include "base/event.h"

#include <cstdint>

struct HeroList;
struct HeroSummary;

namespace Events {

inline constexpr CommandOf<HeroList()> return_hero_chongzhi{"return_hero_chongzhi", 100622};      // asks for the heroes
inline constexpr CommandOf<void(int32_t hero)> S_zhanshenzhaohuan{"S_zhanshenzhaohuan", 100607};  // gets the first hero
inline constexpr CommandOf<HeroSummary()> send_dun_win_shenqi{"send_dun_win_shenqi", 100687};
inline constexpr CommandOf<void(int32_t mode)> send_hero_moshi{"send_hero_moshi", 100807};  // sets HeroRecord::moshi
// Calls all heroes to the player. The answer is how often he has done this today.
inline constexpr CommandOf<int32_t()> send_hero_zhaohuan{"send_hero_zhaohuan", 100608};
inline constexpr EventOf<> up_hero_jnlevel{"up_hero_jnlevel"};  // the meridians or the energy for them have changed
// Trains the meridians; the value is the id of a hero.
inline constexpr EventOf<int64_t> up_skill_level{"up_skill_level"};

// For scripts.
inline constexpr CommandOf<HeroList()> HERO_INFO{"HERO_INFO", 100622};
inline constexpr EventOf<> heroprochange{"heroprochange"};
inline constexpr EventOf<> upherohp{"upherohp"};
inline constexpr EventOf<bool> up_hero_zslevel{"up_hero_zslevel"};  // rebirths of the heroes; true if there are more
inline constexpr EventOf<> hero_skill_change{"hero_skill_change"};
inline constexpr CommandOf<void()> sendheroupdata{"sendheroupdata", 100617};
inline constexpr EventOf<> uphero_exp{"uphero_exp"};
inline constexpr EventOf<> upzhenbaojiengn{"upzhenbaojiengn"};

}  // namespace Events
