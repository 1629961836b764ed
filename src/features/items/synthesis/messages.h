/*
 * Declares the command that asks for items to be synthesized.
 */
#pragma once
#include "net/Message.h"

inline constexpr Command<void(int32_t kind, int32_t cid, int32_t count)> makeItem{102303};
