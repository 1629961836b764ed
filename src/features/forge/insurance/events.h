/*
 * Asks the server to insure a piece.
 */
#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

// Reply handlers need the definition in messages.h.
struct Insured;

namespace Events {

inline constexpr CommandOf<Insured(OwnSlot slot, int32_t count)> s_toubao{"s_toubao", 101124};

}  // namespace Events
