#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct ShopOffer {
    int32_t id = 0, cid = 0, MoneyType = 0, money = 0, time = 0, conts = 0;  // `conts` are left, -1 without end
};
struct ShopList {  // 502901
    int32_t type = 0;
    std::vector<ShopOffer> offers;
};

struct LimitedOffer {
    int32_t cid = 0, num = 0;
};
struct LimitedList {  // 501825; `index` is a page of the table "time_limit_store"
    int32_t count = 0, index = 0;
    std::vector<LimitedOffer> offers;

    template <class Stream> void body(Stream& s) {
        count = offers.empty() ? count : static_cast<int32_t>(offers.size());
        s(count, index);
        s.items(offers, count, [&](LimitedOffer& offer) { s(offer); });
    }
};

struct BlackMarket {  // 500641
    int32_t id = 0;   // of its trader; 0 while he isn't there
    int32_t val = 0;  // seconds that are left
    std::vector<std::string> arr;
};
