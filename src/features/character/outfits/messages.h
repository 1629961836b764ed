#pragma once
#include <cstdint>

struct AwakenedPart {  // 501107 lists them
    int32_t part = 0, lvl = 0;
};
