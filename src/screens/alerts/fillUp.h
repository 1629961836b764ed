#pragma once
#include "screens/alerts/alerts.h"

struct ShopVo;

// Of as many as he wants.
Price priceOf(const ShopVo& wanted);

// For an order that takes so many of a thing, where the server buys what the bag lacks: he agrees first to the ingots
// that it costs.
void fillUp(int32_t cid, int64_t count, const Order& order);
// Whether he can pay for what is missing; else he is told.
bool canFillUp(int32_t cid, int64_t count);
// Shows what is missing for sale. Not when all is there, or nobody sells it.
bool offerMissing(int32_t cid, int64_t count);
