#pragma once
#include <cstdint>
#include <string>

struct TrainingRecord {  // who got his share of the pool: 502612 has a list of them
    std::string strName;
    int32_t yuan = 0;
};
