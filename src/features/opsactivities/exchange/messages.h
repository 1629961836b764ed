#pragma once
#include <cstdint>

struct PartExchanges {  // 502304, as a list
    int32_t part = 0, count = 0;
};
