/*
 * These events carry no values: the guild's panels read FubenDataControl when one arrives, so new
 * state must be stored there first.
 */
#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> duphang_change{"duphang_change"};
inline constexpr EventOf<> setshowweidata{"setshowweidata"};

}  // namespace Events
