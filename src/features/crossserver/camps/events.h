/*
 * Declares an event whose empty parameter list means it carries no values.
 */
#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> pelmarbaodata{"pelmarbaodata"};

}  // namespace Events
