#pragma once
#include "net/Message.h"
#include "world/replication/messages.h"

// Another character has attacked.
inline constexpr Push<void(ThingAttacks)> somebodyStruck{800307};
