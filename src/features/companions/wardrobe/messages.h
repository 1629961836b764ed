#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t(int32_t seq)> raiseOutfit{100353};  // the answer is the new level
// Chooses a combined skill of the player and his heroes.
inline constexpr Command<int32_t(int32_t id)> useOutfitSet{100354};
inline constexpr Command<void(int32_t id)> buyOutfitSet{100802};  // buys such a skill
// Puts an outfit on, or takes it off. `who` is 0 for the player, and otherwise the class of the hero.
inline constexpr Command<void(int32_t seq, int32_t who)> wearOutfit{101110};
