#pragma once
#include <cstdint>
#include <string>

struct FirstKill {  // 500457
    int32_t mid = 0;
    std::string name;  // of who did it
};
