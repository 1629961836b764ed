#pragma once
#include "base/order.h"

namespace Events {

inline constexpr EventOf<> r_zhulinghc{"r_zhulinghc"};  // the entries of a stone have changed
// The player has accepted to merge two stones or to transfer an entry. The window plays an animation in which the two
// stones fly together, and then carries out the order.
inline constexpr EventOf<Order> transferAgreed{"transferAgreed"};

}  // namespace Events
