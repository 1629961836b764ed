/*
 * Declares the events about personal bosses, and the command with number 102113 that is answered
 * with their list.
 */
#pragma once
#include "base/event.h"

#include <vector>

// Declared only by name; code that uses their fields needs the definitions.
struct BossStars;
struct PersonalBoss;

namespace Events {

inline constexpr EventOf<> GeRenFuBenIntoNum{"GeRenFuBenIntoNum"};
inline constexpr CommandOf<std::vector<PersonalBoss>()> S_GeRenFuBenData{"S_GeRenFuBenData", 102113};
inline constexpr EventOf<BossStars> upanimer_xinglvldatafb{"upanimer_xinglvldatafb"};
inline constexpr EventOf<std::vector<PersonalBoss>> upgerenfuben_datas{"upgerenfuben_datas"};

// For scripts.
inline constexpr EventOf<int32_t, int32_t> GenRenFuBenBoss{"GenRenFuBenBoss"};  // dungeon, row

}  // namespace Events
