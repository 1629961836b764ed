#pragma once
#include <cstdint>

struct EscortState {  // 500930
    int32_t kind = 0;
    int32_t safeUntil = 0;  // a second of the server
    int32_t isInsured = 0;
};

struct DartPlace {  // 802203
    int64_t id = 0;
    int32_t state = 0, sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t began = 0;
};

enum class EscortEnd : int32_t {  // the first of 802202
    Arrived = 1,
    Robbed = 2,
    Robbery = 3,
    GuildAward = 10,
    GuildArrived = 11,
    GuildFailed = 12
};
