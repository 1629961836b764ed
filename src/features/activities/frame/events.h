#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct ActivityRecords;

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> return_hdawarddata{"return_hdawarddata"};
inline constexpr EventOf<> send_god_money_alljilu{"send_god_money_alljilu"};
inline constexpr EventOf<int32_t, int32_t> send_xinhdrankdata{"send_xinhdrankdata"};  // kind, id
inline constexpr EventOf<std::vector<ActivityRecords>> up_yijiejilu_data{"up_yijiejilu_data"};

}  // namespace Events
