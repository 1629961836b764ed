#pragma once
#include "net/Message.h"

#include <cstdint>

struct PartExchanges {
    int32_t part = 0, count = 0;
};
inline constexpr Command<std::vector<PartExchanges>()> listPartExchanges{102304};

inline constexpr Command<void(int32_t cid)> exchangeParts{102305};
