#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_zhanglingallinfo{"r_zhanglingallinfo"};
inline constexpr EventOf<int32_t> receivePrestigeTaskAward{"receivePrestigeTaskAward"};
inline constexpr EventOf<> s_zhangling_buytime{"s_zhangling_buytime"};
inline constexpr EventOf<> sendzhouchang_infos{"sendzhouchang_infos"};

}  // namespace Events
