#pragma once
#include "net/Message.h"
#include "world/replication/messages.h"

inline constexpr Push<void(ThingAttacks)> somebodyStruck{800307};
