#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t(int32_t seq)> raiseOutfit{100353};
inline constexpr Command<int32_t(int32_t id)> useOutfitSet{100354};
inline constexpr Command<void(int32_t id)> buyOutfitSet{100802};
inline constexpr Command<void(int32_t seq, int32_t who)> wearOutfit{101110};
