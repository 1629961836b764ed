/*
 * Declares two events without arguments, named like the magic cube's script commands.
 */
#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> mofangBoss_join{"mofangBoss_join"};
inline constexpr EventOf<> mofangBoss_xinxi{"mofangBoss_xinxi"};

}  // namespace Events
