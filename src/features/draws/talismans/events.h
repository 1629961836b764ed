#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> return_mojindabaojihuo{"return_mojindabaojihuo"};
inline constexpr EventOf<int32_t> send_mojindabaojihuo{"send_mojindabaojihuo"};
inline constexpr EventOf<> send_xingdabaoinfo{"send_xingdabaoinfo"};
inline constexpr EventOf<> up_xingdabaonums{"up_xingdabaonums"};

}  // namespace Events
