#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> return_czmyselesdata{"return_czmyselesdata"};
inline constexpr EventOf<> send_chongzhi_redbaginfo{"send_chongzhi_redbaginfo"};
inline constexpr EventOf<> send_chongzhi_redbagmyself{"send_chongzhi_redbagmyself"};
inline constexpr EventOf<> up_redbagdatas{"up_redbagdatas"};

}  // namespace Events
