#pragma once
#include "net/Message.h"
#include "world/replication/messages.h"

#include <cstdint>

struct EscortState {
    int32_t kind = 0;
    int32_t safeUntil = 0;  // a second of the server
    int32_t isInsured = 0;
};
inline constexpr Command<EscortState()> askEscort{100930};

struct DartPlace {
    int64_t id = 0;
    int32_t state = 0, sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t began = 0;
};
inline constexpr Push<void(DartPlace)> newCartPlace{802203};

enum class EscortEnd : int32_t {  // the first part of escortEnded
    Arrived = 1,
    Robbed = 2,
    Robbery = 3,
    GuildAward = 10,
    GuildArrived = 11,
    GuildFailed = 12
};

inline constexpr Command<int32_t()> refreshEscort{100951};
inline constexpr Push<void(DartEnters)> cartEntered{802201};
inline constexpr Incoming escortEnded{802202};  // its body has several forms
inline constexpr Push<void(int32_t state, int32_t)> cartStateChanged{802204};
