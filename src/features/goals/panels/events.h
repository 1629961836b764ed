#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// The server has sent the ranking of an activity. Each of these three events is sent with the id of the activity.
inline constexpr EventOf<int32_t> retd_xinhdrankdata{"retd_xinhdrankdata"};
inline constexpr EventOf<int32_t> up_hefurank_huodong{"up_hefurank_huodong"};
inline constexpr EventOf<int32_t> up_zhuanxiang_huodong{"up_zhuanxiang_huodong"};

// The server has answered when the player claimed a reward of the activity with the equipment. The values are the id of
// the activity, the index of the reward, and whether the player has got it.
inline constexpr EventOf<int32_t, int32_t, bool> up_rognyaozhuangbei_data{"up_rognyaozhuangbei_data"};

}  // namespace Events
