#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

struct ShopOffer {
    int32_t id, cid, MoneyType, money, time, conts;  // `conts` are left, -1 without end
};
struct ShopList {  // 502901
    int32_t type;
    std::vector<ShopOffer> offers;
};

struct LimitedOffer {
    int32_t cid, num;
};
struct LimitedList {  // 501825; `index` is a page of the table "time_limit_store"
    int32_t count = 0, index = 0;
    std::vector<LimitedOffer> offers;

    template <class Stream> void body(Stream& s) {
        count = offers.empty() ? count : static_cast<int32_t>(offers.size());
        s(count, index);
        offers.resize(static_cast<size_t>(std::clamp(count, 0, 200)));
        for (LimitedOffer& offer : offers) s(offer);
    }
};

struct BlackMarket {  // 500641
    int32_t id;       // of its trader; 0 while he isn't there
    int32_t left;     // seconds
    std::vector<std::string> words;
};
