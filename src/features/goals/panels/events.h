#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// These events have the id of an activity: its ranking, its rows or the player's progress have changed.
inline constexpr EventOf<int32_t> retd_xinhdrankdata{"retd_xinhdrankdata"};
inline constexpr EventOf<int32_t> up_hefurank_huodong{"up_hefurank_huodong"};
inline constexpr EventOf<int32_t, int32_t, bool> up_rognyaozhuangbei_data{"up_rognyaozhuangbei_data"};
inline constexpr EventOf<int32_t> up_zhuanxiang_huodong{"up_zhuanxiang_huodong"};

}  // namespace Events
