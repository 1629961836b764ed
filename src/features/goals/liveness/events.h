#pragma once
#include "base/event.h"
#include "base/value.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<> r_zhanglingallinfo{"r_zhanglingallinfo"};  // the state of the battle pass has changed
inline constexpr EventOf<> r_zhanlingaward{"r_zhanlingaward"};        // the player has claimed rewards of the pass
// Opens a chest.
inline constexpr CommandOf<void(int32_t)> receivePrestigeTaskAward{"receivePrestigeTaskAward", 102956};
inline constexpr EventOf<> s_zhangling_buytime{"s_zhangling_buytime"};          // buys levels of the battle pass
inline constexpr EventOf<> sendzhouchang_infos{"sendzhouchang_infos"};          // the weekly challenges have changed
inline constexpr EventOf<> uprichanghuodong_gantan{"uprichanghuodong_gantan"};  // the red dots have to be updated

// For scripts.
inline constexpr CommandOf<void()> R_BuyHuoyuedu{"R_BuyHuoyuedu", 102957};  // points of liveness for money
inline constexpr EventOf<> s_zhanglingallinfo{"s_zhanglingallinfo"};
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_zhanlingaward{"s_zhanlingaward"};  // type, level
inline constexpr EventOf<Value> refreshActivityInfo{"refreshActivityInfo"};                    // of today
inline constexpr EventOf<> upzhanling_gantan{"upzhanling_gantan"};
inline constexpr EventOf<> zhouchang_gantanhao{"zhouchang_gantanhao"};

}  // namespace Events
