#pragma once
#include "features/opsactivities/seek/messages.h"

struct Prize {
    FoundItem item;
    bool isBig;
};
// What can be won, over the page on which it is. The big ones are marked.
void showPrizes(std::vector<Prize> prizes);
