#pragma once
#include "base/event.h"

enum class Prayer : int32_t;

namespace Events {

inline constexpr EventOf<> qifu_sendalldata{"qifu_sendalldata"};
inline constexpr EventOf<bool> returnraydataup{"returnraydataup"};
inline constexpr EventOf<> send_getpraydate{"send_getpraydate"};
inline constexpr EventOf<Prayer> senpraydataup{"senpraydataup"};

}  // namespace Events
