#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <vector>

struct LookedAtHero;
struct OwnRank;
struct Ranked;
struct RankingRequest;
struct UsData;

namespace Events {

inline constexpr EventOf<std::shared_ptr<UsData>> paihangUserdata{
    "paihangUserdata"};  // the player selected in a ranking
inline constexpr CommandOf<OwnRank(int32_t type, int32_t minType)> s_myindex{"s_myindex", 101402};
inline constexpr EventOf<RankingRequest> s_paihanglist{"s_paihanglist"};
inline constexpr EventOf<OwnRank, int32_t> Setmytop{"Setmytop"};  // the second value is the type of the ranking
// A page of a ranking, the number of players in the whole ranking, and the request for the page.
inline constexpr EventOf<std::vector<Ranked>, int32_t, RankingRequest> setpaihang{"setpaihang"};

// For scripts.
inline constexpr EventOf<LookedAtHero> paihangUserdatahero{"paihangUserdatahero"};

}  // namespace Events
