/*
 * Declares the network messages for recycling and dismantling items.
 */
#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

inline constexpr Command<void(std::vector<SlotCount>)> recycleItems{101106};
/* The dismantling page sends each chosen item with its full count. */
inline constexpr Command<void(std::vector<SlotCount>)> decomposeItems{101126};
inline constexpr Push<void()> recyclingListCame{501129};
