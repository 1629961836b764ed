#pragma once
#include "net/Message.h"

inline constexpr Push<void(int32_t cid)> codexItemCame{503503};    // the item that was in an opened red packet
inline constexpr Push<void(int32_t waiting)> packetsWait{800322};  // the number of unopened red packets
