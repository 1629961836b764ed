#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> upDateYiChuTishi{"upDateYiChuTishi"};  // the outfits have changed, or the items in the bag

}  // namespace Events
