#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct ShopOffer {
    int32_t id = 0, cid = 0, MoneyType = 0, money = 0, time = 0;
    int32_t conts = 0;  // how many the player can still buy; -1 for any number
};
struct ShopList {
    int32_t type = 0;
    std::vector<ShopOffer> offers;
};
inline constexpr Command<ShopList(int32_t type, int32_t npc)> listMall{102901};

// How many of an item in the changing offers the player can still buy.
struct LimitedOffer {
    int32_t cid = 0, num = 0;
};
struct LimitedList {
    int32_t count = 0, index = 0;  // the length of the list, and the group of offers in the table "time_limit_store"
    std::vector<LimitedOffer> offers;

    template <class Stream> void body(Stream& s) {
        count = offers.empty() ? count : static_cast<int32_t>(offers.size());
        s(count, index);
        s.items(offers, count, [&](LimitedOffer& offer) { s(offer); });
    }
};

// The black market (黑市), whose trader is there only for some time.
struct BlackMarket {
    int32_t id = 0;   // the trader; 0 while he isn't there
    int32_t val = 0;  // the seconds until he leaves
    std::vector<std::string> arr;
};

inline constexpr Command<void(MallPurchase)> buyInMall{102902};
