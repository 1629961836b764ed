#pragma once
#include "base/event.h"

enum class Prayer : int32_t;

namespace Events {

inline constexpr CommandOf<Undeclared()> qifu_sendalldata{"qifu_sendalldata", 101800};
inline constexpr EventOf<bool> returnraydataup{"returnraydataup"};
inline constexpr EventOf<> send_getpraydate{"send_getpraydate"};
inline constexpr CommandOf<Undeclared(Prayer)> senpraydataup{"senpraydataup", 101801};

}  // namespace Events
