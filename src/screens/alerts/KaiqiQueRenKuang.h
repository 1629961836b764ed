#pragma once
#include "base/order.h"

#include <cstdint>

// Asks whether something may cost so much, beside what the player has. It calls once he has agreed and can pay.
void KaiqiQueRenKuang(double amount, int32_t currency, Order ok);
