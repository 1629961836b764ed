#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

// A player who has got his share of the experience in the pool.
struct TrainingRecord {
    std::string strName;
    int32_t yuan = 0;  // the experience
};
inline constexpr Command<std::vector<TrainingRecord>()> listTrainings{102612};

// The player himself has got his share.
inline constexpr Push<void(int32_t share)> gotTrainingShare{800282};
