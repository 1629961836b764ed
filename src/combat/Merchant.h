#pragma once
#include "base/Tell.h"

#include <cstdint>
#include <string_view>

class Value;
struct Price;

// The merchant's page of the table "shop": his wares can be bought from everywhere.
struct Merchant {
    static constexpr int32_t page = 1, pile = 99;  // so many scrolls are bought at once

    static const Value& wareOf(int32_t cid);  // null when he doesn't sell it
    static Price priceOf(int32_t cid, int32_t count);
    // Nothing happens when the player hasn't the money or the room.
    static bool buy(int32_t cid, int32_t count, Tell tell);
    // The best pack of potions that the player may use, or what else has such an effect; 0 for none.
    static int32_t getYaoID(std::string_view effect = "blood_gift");
    // Asks whether he wants a pile of what he has run out of.
    static void offer(int32_t cid);
};
