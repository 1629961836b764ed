#pragma once
#include "net/Message.h"

// A wave of the zombies' siege has begun. With each wave another part of the map is opened.
inline constexpr Push<void(int32_t wave)> siegeWaveCame{801118};
