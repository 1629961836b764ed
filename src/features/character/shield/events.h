/*
 * Declares the event that passes on a new shield record.
 */
#pragma once
#include "base/event.h"

struct ShieldRecord;

namespace Events {

inline constexpr EventOf<ShieldRecord> shield_data{"shield_data"};

}  // namespace Events
