#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

struct TrainingRecord {  // who got his share of the pool
    std::string strName;
    int32_t yuan = 0;
};
inline constexpr Command<std::vector<TrainingRecord>()> listTrainings{102612};

inline constexpr Push<void(int32_t share)> gotTrainingShare{800282};
