#pragma once
#include <cstdint>
#include <string>

struct TradePartner {  // 500408, 800108
    int64_t id = 0;
    std::string name;
};
struct TradeMoney {  // 100404 what he offers, 800104 what the other one does
    int32_t coins = 0, ingots = 0;
};
struct TradeAnswer {  // 500401 to who answered, 800101 to who asked
    int32_t refused = 0;
    TradePartner partner;
};
