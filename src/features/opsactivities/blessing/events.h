#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> return_god_money_info{"return_god_money_info"};  // type
inline constexpr EventOf<int32_t, int32_t, bool> return_nvshengdata{"return_nvshengdata"};
inline constexpr EventOf<int32_t, int32_t> send_god_money_chou{"send_god_money_chou"};
inline constexpr EventOf<int32_t, int32_t> send_god_money_dui{"send_god_money_dui"};
inline constexpr EventOf<int32_t> send_nvsheng_yaoqianshu_info{"send_nvsheng_yaoqianshu_info"};
inline constexpr EventOf<> send_yijiebaozang_info{"send_yijiebaozang_info"};
inline constexpr EventOf<int32_t> send_yijiebaoznag_award{"send_yijiebaoznag_award"};
inline constexpr EventOf<int32_t> send_yijiebaoznag_dui{"send_yijiebaoznag_dui"};
inline constexpr EventOf<> up_yijiebaozanginfo{"up_yijiebaozanginfo"};

}  // namespace Events
