#pragma once
#include "base/event.h"

#include <cstdint>

struct RingRecord;

namespace Events {

inline constexpr CommandOf<RingRecord()> TEJIE_INFO{"TEJIE_INFO", 101130};
// Refines a special ring. The values are the id of the ring and a TejieControl::RefineType.
inline constexpr EventOf<int32_t, int32_t> TEJIE_REFINE{"TEJIE_REFINE"};

}  // namespace Events
