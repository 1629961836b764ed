#pragma once
#include "net/Message.h"

inline constexpr Push<void(int32_t cid)> codexItemCame{503503};    // the item that was in an opened packet
inline constexpr Push<void(int32_t waiting)> packetsWait{800322};  // the number of packets that the player can open
