#pragma once
#include "net/Message.h"

inline constexpr Push<void(int32_t cid)> codexItemCame{503503};
inline constexpr Push<void(int32_t waiting)> packetsWait{800322};
