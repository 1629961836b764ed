#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <vector>

struct LookedAtHero;
struct OwnRank;
struct Ranking;
struct RankingRequest;
struct UsData;

namespace Events {

inline constexpr EventOf<std::shared_ptr<UsData>> paihangUserdata{"paihangUserdata"};
inline constexpr EventOf<int32_t, int32_t> s_myindex{"s_myindex"};  // type, minType
inline constexpr EventOf<RankingRequest> s_paihanglist{"s_paihanglist"};
inline constexpr EventOf<OwnRank> Setmytop{"Setmytop"};
inline constexpr EventOf<Ranking, RankingRequest> setpaihang{"setpaihang"};

// For scripts.
inline constexpr EventOf<LookedAtHero> paihangUserdatahero{"paihangUserdatahero"};

}  // namespace Events
