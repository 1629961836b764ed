#pragma once
#include "base/owner.h"
#include "gamedata/ThingData.h"

// The cart that the player escorts (押镖), as the server has described it last. Without a cart its id is 0.
struct OwnDart : Owner {
    DartData data;
    bool isRunning = false;
    int32_t typeDart = 0;           // the quality of the cart; better carts bring more
    int32_t began = 0;              // the server's time in seconds when the escort began
    int32_t safeUntil = 0;          // until this time, also in seconds, nobody can attack the cart
    bool isBaoxian = false;         // the cart is insured
    std::string robber;             // the player who has robbed the last cart
    std::string guild, failedName;  // the last guild cart that was lost: the robber's guild, and who was defeated
};
