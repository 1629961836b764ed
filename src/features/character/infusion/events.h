#pragma once
#include "base/event.h"
#include "features/character/infusion/messages.h"

namespace Events {

inline constexpr EventOf<> r_zhulinghc{"r_zhulinghc"};
inline constexpr EventOf<EntryTransfer> transferAgreed{"transferAgreed"};  // the stones shown fly together first

}  // namespace Events
