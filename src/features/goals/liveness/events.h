#pragma once
#include "base/event.h"
#include "base/value.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<> r_zhanglingallinfo{"r_zhanglingallinfo"};  // the state of the battle pass has changed
inline constexpr EventOf<> r_zhanlingaward{"r_zhanlingaward"};        // the player has claimed rewards of the pass
// Opens a chest of the liveness window. The value is the index of the chest.
inline constexpr CommandOf<void(int32_t)> receivePrestigeTaskAward{"receivePrestigeTaskAward", 102956};
inline constexpr EventOf<> s_zhangling_buytime{"s_zhangling_buytime"};          // buys levels of the battle pass
inline constexpr EventOf<> sendzhouchang_infos{"sendzhouchang_infos"};          // the weekly challenges have changed
inline constexpr EventOf<> uprichanghuodong_gantan{"uprichanghuodong_gantan"};  // the red dots have to be updated

// For scripts.
inline constexpr CommandOf<void()> R_BuyHuoyuedu{"R_BuyHuoyuedu", 102957};  // buys points of liveness
inline constexpr EventOf<> s_zhanglingallinfo{"s_zhanglingallinfo"};        // asks for the state of the battle pass
// Claims rewards of the battle pass. The values are a PassClaim::Type and, for a single level, its index.
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_zhanlingaward{"s_zhanlingaward"};
inline constexpr EventOf<Value> refreshActivityInfo{"refreshActivityInfo"};  // the row of the selected activity
// The red dots of the battle pass and of the weekly challenges have to be updated.
inline constexpr EventOf<> upzhanling_gantan{"upzhanling_gantan"};
inline constexpr EventOf<> zhouchang_gantanhao{"zhouchang_gantanhao"};

}  // namespace Events
