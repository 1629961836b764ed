#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <vector>

struct LookedAtHero;
struct OwnRank;
struct Ranked;
struct UsData;

namespace Events {

inline constexpr EventOf<std::shared_ptr<UsData>> paihangUserdata{"paihangUserdata"};
inline constexpr EventOf<LookedAtHero> paihangUserdatahero{"paihangUserdatahero"};
inline constexpr EventOf<int32_t, int32_t> s_myindex{"s_myindex"};                            // type, minType
inline constexpr EventOf<int32_t, int32_t, int32_t, int32_t> s_paihanglist{"s_paihanglist"};  // type, minType, from, to
inline constexpr EventOf<OwnRank> Setmytop{"Setmytop"};
inline constexpr EventOf<std::vector<Ranked>, int32_t> setpaihang{"setpaihang"};  // rows, total

}  // namespace Events
