#pragma once
#include "net/Message.h"

inline constexpr Push<void(int32_t wave)> siegeWaveCame{801118};
