#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct ExchangeCount {  // 500314
    int32_t npc, done;  // today
};

struct BlackMarket {          // 500641
    int32_t id = 0, val = 0;  // 0: the merchant isn't there today
    std::vector<std::string> arr;
};
