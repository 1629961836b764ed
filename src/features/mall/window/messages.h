#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct ShopOffer {
    int32_t id = 0, cid = 0, MoneyType = 0, money = 0, time = 0, conts = 0;  // `conts` are left, -1 without end
};
struct ShopList {
    int32_t type = 0;
    std::vector<ShopOffer> offers;
};
inline constexpr Command<ShopList(int32_t type, int32_t npc)> listMall{102901};

struct LimitedOffer {
    int32_t cid = 0, num = 0;
};
struct LimitedList {  // `index` is a page of the table "time_limit_store"
    int32_t count = 0, index = 0;
    std::vector<LimitedOffer> offers;

    template <class Stream> void body(Stream& s) {
        count = offers.empty() ? count : static_cast<int32_t>(offers.size());
        s(count, index);
        s.items(offers, count, [&](LimitedOffer& offer) { s(offer); });
    }
};

struct BlackMarket {
    int32_t id = 0;   // of its trader; 0 while he isn't there
    int32_t val = 0;  // seconds that are left
    std::vector<std::string> arr;
};

inline constexpr Command<void(MallPurchase)> buyInMall{102902};
