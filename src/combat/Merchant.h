#pragma once
#include "base/Tell.h"

#include <cstdint>
#include <string_view>

class Value;
struct Price;

// The merchant's page of the table "shop". The player can buy these goods wherever he is.
struct Merchant {
    static constexpr int32_t page = 1;
    static constexpr int32_t pile = 99;  // how many scrolls are bought at once

    static const Value& wareOf(int32_t cid);  // the row of an item; null when the merchant doesn't sell it
    static Price priceOf(int32_t cid, int32_t count);
    // Sends the order. Returns false if the merchant doesn't sell the item, or if the player has too little money or
    // room.
    static bool buy(int32_t cid, int32_t count, Tell tell);
    // The id of the best item with this effect that the player's level allows, 0 for none. Normally these are packs of
    // potions.
    static int32_t getYaoID(std::string_view effect = "blood_gift");
    // Asks the player whether he wants to buy a pile of an item that he has used up.
    static void offer(int32_t cid);
};
