/*
 * Declares the events on which the share page redraws, and the command that buys a share.
 */
#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> return_yunhaoli_award{"return_yunhaoli_award"};
inline constexpr EventOf<> return_yunhaoli_info{"return_yunhaoli_info"};
inline constexpr CommandOf<void()> send_yunhaoli_award{"send_yunhaoli_award", 103001};

}  // namespace Events
