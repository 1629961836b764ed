#pragma once
#include "net/Message.h"
#include "world/replication/messages.h"

#include <cstdint>

struct EscortState {
    int32_t kind = 0;       // the quality of the cart
    int32_t safeUntil = 0;  // nobody can attack the cart until then: the server's time in seconds
    int32_t isInsured = 0;
};
inline constexpr Command<EscortState()> askEscort{100930};

// The place of the player's cart, and the server's time in seconds when the escort began.
struct DartPlace {
    int64_t id = 0;
    int32_t state = 0, sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t began = 0;
};
inline constexpr Push<void(DartPlace)> newCartPlace{802203};

// How an escort has ended. This is the first field of the message escortEnded.
enum class EscortEnd : int32_t {
    Arrived = 1,
    Robbed = 2,         // another player has robbed the cart of this player
    Robbery = 3,        // this player has robbed the cart of another one
    GuildAward = 10,    // the player can claim his part of the reward for the guild's cart
    GuildArrived = 11,  // the guild's cart has arrived
    GuildFailed = 12    // the guild's cart was robbed
};

// Replaces the offered cart by another one. The answer is its quality.
inline constexpr Command<int32_t()> refreshEscort{100951};
inline constexpr Push<void(DartEnters)> cartEntered{802201};
inline constexpr Incoming escortEnded{802202};  // the other fields depend on the EscortEnd
// In the states 1 to 3 the player's cart is on its way.
inline constexpr Push<void(int32_t state, int32_t)> cartStateChanged{802204};
