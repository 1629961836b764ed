#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_addmountsshu{"r_addmountsshu"};
inline constexpr EventOf<int32_t, int32_t> s_zhuangbeimaju{"s_zhuangbeimaju"};  // cid, takesOff

}  // namespace Events
