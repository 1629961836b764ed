#pragma once
#include "base/order.h"

namespace Events {

inline constexpr EventOf<> r_zhulinghc{"r_zhulinghc"};
inline constexpr EventOf<Order> transferAgreed{"transferAgreed"};  // the stones shown fly together first

}  // namespace Events
