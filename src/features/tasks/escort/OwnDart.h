#pragma once
#include "base/owner.h"
#include "gamedata/ThingData.h"

// The cart that the player escorts, as the server has told of it last. Without one its id is 0.
struct OwnDart : Owner {
    DartData data;
    bool isRunning = false;
    int32_t typeDart = 0;           // its quality
    int32_t began = 0;              // in seconds of the server
    int32_t safeUntil = 0;          // the same: nobody can strike it
    bool isBaoxian = false;         // it is insured
    std::string robber;             // who has taken it from him
    std::string guild, failedName;  // of a guild's cart that didn't arrive
};
