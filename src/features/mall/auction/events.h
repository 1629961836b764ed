#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <string>

namespace Events {

inline constexpr EventOf<int32_t> s_paimailvlpai{"s_paimailvlpai"};  // sorts the offers: the row of the ComboBox
inline constexpr EventOf<> s_paimaimy{"s_paimaimy"};
inline constexpr EventOf<OwnSlot, int32_t, int32_t, int32_t> s_sellPro{"s_sellPro"};  // item, cid, price, count

// For scripts: request the offers again, or those with a name.
inline constexpr EventOf<> s_paimaiAll{"s_paimaiAll"};
inline constexpr EventOf<std::string> s_paimaibyname{"s_paimaibyname"};

}  // namespace Events
