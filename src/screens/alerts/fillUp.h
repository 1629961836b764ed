#pragma once
#include "screens/alerts/alerts.h"

struct ShopVo;

// The price of an item in a shop for as many pieces as the player wants to buy. That number is in `conts`.
Price priceOf(const ShopVo& wanted);

// Carries out an order that uses up `count` pieces of an item. If the bag has fewer, the server buys the missing ones
// for ingots, so the player has to agree to that price first.
void fillUp(int32_t cid, int64_t count, const Order& order);
// Whether the player has all pieces or can pay for the missing ones. If he lacks the money, he is told so.
bool canFillUp(int32_t cid, int64_t count);
// Opens the shop's window for the missing pieces. Returns false when none are missing, or when no shop sells them.
bool offerMissing(int32_t cid, int64_t count);
