#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <string>

struct AuctionQuery;
struct AuctionSearch;

namespace Events {

inline constexpr EventOf<AuctionQuery> s_paimaiAll{"s_paimaiAll"};
inline constexpr EventOf<AuctionSearch> s_paimaibyname{"s_paimaibyname"};
inline constexpr EventOf<int32_t> s_paimailvlpai{"s_paimailvlpai"};  // the order
inline constexpr EventOf<> s_paimaimy{"s_paimaimy"};
inline constexpr EventOf<OwnSlot, int32_t, int32_t, int32_t> s_sellPro{"s_sellPro"};  // item, cid, price, count

}  // namespace Events
